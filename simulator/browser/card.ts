// The page in which the desktop app draws an item card of the game from its model.
{
  type Stat = { ident?: string; value: string };
  type Model = Record<
    'rarityident' | 'name' | 'level' | 'whiteheader' | 'manufacturer' | 'elementtext' | 'price' | 'redtext',
    string
  > &
    Record<`${'primary' | 'secondary' | 'tertiary'}_stat_entries`, Stat[] | undefined> & {
      showprice: boolean;
      hasheadline: boolean;
      headline: { loc_text: string; value: string };
    };

  const RARITIES: Record<string, string> = {
    uncommon: '#58c46b',
    rare: '#4f8fe8',
    epic: '#a86be0',
    legendary: '#f0a030',
    pearl: '#6fe0e0',
  };
  const write = (id: string, ...texts: (string | false)[]) => {
    document.getElementById(id)!.textContent = texts.filter(Boolean).join(' · ');
  };
  const tell = (type: string, fields?: object) => parent.postMessage({ type, ...fields }, '*');

  const draw = (model: Model) => {
    document.body.style.setProperty('--rarity', RARITIES[model.rarityident] ?? '');
    write('name', model.name);
    write('type', model.level, model.whiteheader, model.manufacturer);
    write('element', model.elementtext, model.showprice && `$${model.price}`);
    write('red', model.redtext);
    const stats = [
      model.hasheadline ? [{ ident: model.headline.loc_text, value: model.headline.value }] : [],
      model.primary_stat_entries,
      model.secondary_stat_entries,
      model.tertiary_stat_entries,
    ].flatMap((list): Stat[] => list ?? []);
    document.getElementById('stats')!.replaceChildren(
      ...stats.flatMap(({ ident = '', value }) =>
        [
          ['dt', ident.replaceAll('_', ' ')],
          ['dd', value],
        ].map(([tag, text]) => Object.assign(document.createElement(tag!), { textContent: text })),
      ),
    );
    tell('qelt-card-size', { height: document.documentElement.offsetHeight });
    tell('qelt-card-rendered', { errors: [] });
  };

  addEventListener('message', ({ source, data }) => {
    if (source !== parent || data?.type !== 'qelt-card-model') return;
    try {
      draw(data.model);
    } catch (error) {
      tell('qelt-card-error', { message: String(error) });
    }
  });
  tell('qelt-card-ready');
}
