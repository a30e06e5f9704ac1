// The page in which the desktop app draws an item card of the game from its model.
{
  type Stat = { ident?: string; image?: string; value: string };
  type Model = Record<
    'rarityident' | 'name' | 'level' | 'whiteheader' | 'manufacturer' | 'damagetype1' | 'price' | 'redtext',
    string
  > &
    Record<`${'primary' | 'secondary' | 'tertiary'}_stat_entries`, Stat[]> & {
      showprice: boolean;
      hasheadline: boolean;
      headline: { loc_text: string; value: string };
    };

  const RARITIES: Record<string, string> = {
    uncommon: '#58c46b',
    rare: '#6aa6f8',
    epic: '#c08cf5',
    legendary: '#f0a030',
    pearl: '#6fe0e0',
  };
  const write = (id: string, ...texts: (string | false)[]) => {
    document.getElementById(id)!.textContent = texts.filter(Boolean).join(' · ');
  };
  const tell = (type: string, fields?: object) => parent.postMessage({ type, ...fields }, '*');
  const tellSize = () => tell('qelt-card-size', { height: document.documentElement.offsetHeight });

  const draw = (model: Model) => {
    document.body.style.setProperty('--rarity', RARITIES[model.rarityident] ?? '#c9ced6');
    write('name', model.name);
    write('type', model.whiteheader, model.level);
    write('headline', model.hasheadline && `${model.headline.value} ${model.headline.loc_text}`);
    write('element', model.damagetype1);
    const perks = model.secondary_stat_entries;
    write('perks', perks.map(({ value }) => value).join('\n'));
    write('red', model.redtext);
    write('maker', model.manufacturer);
    write('price', model.showprice && `$ ${model.price}`);
    const cell = (tag: string, textContent: string) =>
      Object.assign(document.createElement(tag), { textContent });
    // The game tells lesser stats by their icons alone; here the icon's name stands in.
    const rows = [...model.primary_stat_entries, ...model.tertiary_stat_entries];
    const stats = rows.flatMap(({ ident, image = '', value }) => [
      cell('dt', (ident ?? /scndry_(\w+)/.exec(image)?.[1] ?? '').replaceAll('_', ' ')),
      cell('dd', value),
    ]);
    document.getElementById('stats')!.replaceChildren(...stats);
    tellSize();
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
  addEventListener('resize', tellSize);
  tell('qelt-card-ready');
}
