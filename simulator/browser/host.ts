// The first script of every page: brings in the host that the address asks for, ?host=pc or ?host=phone,
// before any script of the page runs. Without it the page is in a plain browser.
{
  const host = new URLSearchParams(location.search).get('host');
  if (host === 'pc' || host === 'phone')
    for (const script of ['ask', host])
      document.write(`<script src="/simulator/host/${script}.js"></script>`);
}
