// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { addTexts } from './catalogue';
import { LOCALES } from './locales';
import { PageTranslator } from './page_translator';
import { normalise, Phrases } from './phrases';
import { setLanguage, startLanguage, t } from './runtime';

/**
 * Several entries compete: '0 selected' also fits '{0} selected', and 'Loot: Drop' contains the
 * colon that elsewhere divides two pieces. A wording changed here has to change in the checks that
 * expect it.
 */
const SPANISH = {
  '({0} left)': '(quedan {0})',
  '0 selected': 'nada elegido',
  'Add all': 'Todos',
  'Add {0}': 'Añadir {0}',
  '{0} On': 'Activar {0}',
  'Community library': 'Biblioteca',
  'Connected to {0} on {1}.': 'En {1}: {0}.',
  Back: 'Volver',
  'Back [direction]': 'Detrás',
  'Done.': 'Hecho.',
  'Deleted {0}.': '{0} borrado.',
  'Failed: {0}': 'Error: {0}',
  'Sending {0}...': 'Enviando {0}...',
  '{0} sent.': 'Enviado: {0}.',
  'Try {2} or {247:76}.': 'Prueba {2} o {247:76}.',
  '{0} left the party.': 'Se fue {0}.',
  'Guest joins: {0} this session · {1} lifetime': '{1} en total, {0} hoy',
  'Loot: Drop': 'Soltar botín',
  'Max level': 'Nivel tope',
  'Pair {0}{1}': 'Par {0}-{1}',
  Players: 'Jugadores',
  'Start AFK Lobby': 'Iniciar sala AFK',
  '{0} item(s) selected · {1}': '{0} objetos seleccionados · {1}',
  '{0} maps': '{0} mapas',
  '{0} selected': '{0} seleccionados',
  none: 'ninguno',
};
// Fills the module's own table, which the page tests read; the phrase tests build a separate map.
addTexts('es', SPANISH);
// With this single entry, 'Start AFK Lobby' has no Australian text and has to fall back to
// English.
addTexts('en-AU', { 'Stop AFK Lobby': 'Knock off' });

describe('phrases', () => {
  const phrases = new Phrases(new Map(Object.entries(SPANISH)));
  // An exact entry goes before a pattern, so '0 selected' becomes 'nada elegido'. Placeholders
  // take as little as they can: 'Connected to Ana on on PC.' splits into 'Ana' and 'on PC', and
  // 'Pair one' into '' and 'one', which gives 'Par -one'. A value that might be a name stays, as
  // in 'Failed: Max level', while a counted phrase such as '3 selected' is translated.
  it.each([
    ['Players', 'Jugadores'],
    ['players', 'players'],
    ['0 selected', 'nada elegido'],
    ['1,204 selected', '1,204 seleccionados'],
    ['1\u202f204 selected', '1 204 seleccionados'],
    ['3 item(s) selected · Community library', '3 objetos seleccionados · Biblioteca'],
    ['Connected to Ana on on PC.', 'En on PC: Ana.'],
    ['Add Players', 'Añadir Players'],
    ['Add 1 of 2, says the game.', 'Add 1 of 2, says the game.'],
    ['Add pool spawned: Ana', 'Add pool spawned: Ana'],
    ['max_all sent.', 'Enviado: max_all.'],
    ['Ana: All selected boosts were sent.', 'Ana: All selected boosts were sent.'],
    ['The old host left the party.', 'The old host left the party.'],
    ['Loot: Drop: Done.', 'Soltar botín: Hecho.'],
    ['Pair one', 'Par -one'],
    ['Add @Ugr$ABCDEF', 'Add @Ugr$ABCDEF'],
    ['constructor', 'constructor'],
    ['Max level: Done.', 'Nivel tope: Hecho.'],
    ['Failed: none', 'Error: ninguno'],
    ['Failed: 3 selected', 'Error: 3 seleccionados'],
    ['Failed: Ana · 3 maps', 'Error: Ana · 3 mapas'],
    ['Done. Ana left the party.', 'Hecho. Se fue Ana.'],
    ['Failed: Ana left the party. Done.', 'Error: Se fue Ana. Hecho.'],
    ['⚠️ Ana left the party.', '⚠️ Se fue Ana.'],
    ['Max level (3 left)', 'Nivel tope (quedan 3)'],
    ['Add all: Done.', 'Todos: Hecho.'],
    ['Add all On', 'Activar Todos'],
    ['Max level… 1/3', 'Nivel tope… 1/3'],
    ['Ana (Max level)', 'Ana (Nivel tope)'],
    ['Sending Players...', 'Enviando Jugadores...'],
    ['Try {2} or {247:76}.', 'Prueba {2} o {247:76}.'],
    // Names that are also labels, or look like sentences.
    ['Players left the party.', 'Se fue Players.'],
    ['Players: Done. · Players · 3 maps', 'Players: Hecho. · Players · 3 mapas'],
    ['3 item(s) selected · Max level | 1 | Players', '3 objetos seleccionados · Nivel tope | 1 | Players'],
    ['Failed: Max level', 'Error: Max level'],
    ['Failed: Add me!', 'Error: Add me!'],
    ['Deleted Mr. T.', 'Mr. T borrado.'],
    ['12 maps', '12 mapas'],
    ['2 old maps', '2 old maps'],
    ['Add one\n\n  Players', 'Añadir one\n\n  Jugadores'],
    ['Community\n  library', 'Biblioteca'],
    ['Done. No entry. Add $&', 'Hecho. No entry. Añadir $&'],
  ])('%s → %s', (text, translation) => {
    // Compares white space too: the line breaks between 'Add one' and 'Players' must survive. '$&'
    // must come through literally, though String.replace gives it a meaning.
    expect(phrases.translate(text)).toBe(translation);
  });
});

describe('a page', () => {
  beforeEach(() => {
    // An 'editor' surface left on the root would make unmarked options count as data, so their
    // prompts would stay English.
    document.documentElement.removeAttribute('data-qelt-language-surface');
    localStorage.clear();
    document.body.innerHTML = `
      <select data-language-selector></select>
      <h1>  Players\n </h1><p data-i18n-skip>Players</p><button title=" Players " id="afkStart">Go</button>
      <label><input type="checkbox" data-afk="level"> top level</label>
      <select id="targetSelect" data-i18n-skip="options"><option value="">Players</option><option value="1|Players">Players</option></select>
      <p id="line"></p><pre title="Players" data-i18n-ui>Players</pre>`;
  });
  // The chosen language outlives the page's markup and would carry over into the next test.
  afterEach(() => setLanguage('en'));

  it('is translated in place, follows its own code, and comes back as it was written', async () => {
    startLanguage();
    // Taken after startLanguage, which fills the language selector and writes built-in texts, so
    // the page has to come back to 'Start AFK Lobby' and not to 'Go'.
    const english = document.body.innerHTML;
    const translator = new PageTranslator();
    translator.apply();
    expect(document.body.innerHTML).toBe(english);
    window.addEventListener('qelt-language-change', () => translator.apply());

    const select = document.querySelector('select')!;
    select.value = 'es';
    select.dispatchEvent(new Event('change'));
    const heading = document.querySelector('h1')!;
    expect(heading.textContent).toBe('  Jugadores\n ');
    expect(translator.originalText(heading)).toBe('  Players\n ');
    expect(document.querySelector('p')!.textContent).toBe('Players');
    expect(document.querySelector('#afkStart')!.textContent).toBe('Iniciar sala AFK');
    expect(document.querySelector('#afkStart')!.getAttribute('title')).toBe('Jugadores');
    expect(document.querySelector('label')!.textContent).toBe('Nivel tope');
    // One word in two roles: the option with the value '' is the prompt and is translated, while
    // the one with '1|Players' names a player and stays.
    expect(
      [...document.querySelectorAll('#targetSelect option')].map((option) => option.textContent),
    ).toEqual(['Jugadores', 'Players']);

    document.querySelector('#line')!.textContent = 'Connected to Ana on PC.';
    // Later changes are picked up asynchronously, so the check repeats until it holds. {0} is
    // 'Ana' and {1} is 'PC', and the Spanish text turns them round.
    await vi.waitFor(() => expect(document.querySelector('#line')!.textContent).toBe('En PC: Ana.'));
    expect(translator.audit()).toContainEqual({
      source: 'Connected to Ana on PC.',
      key: 'Connected to {0} on {1}.',
    });

    // The line was empty in the markup, and the closing comparison covers the whole body.
    document.querySelector('#line')!.textContent = '';
    const log = document.querySelector('pre')!;
    expect([log.title, log.textContent]).toEqual(['Jugadores', 'Jugadores']);
    // Without its mark a pre holds data, so the text written next is a log line. The mark has to
    // be back before the comparison; an attribute added again is serialised last, which is where
    // the markup has it.
    log.removeAttribute('data-i18n-ui');
    log.textContent = 'Players';
    setLanguage('en');
    log.setAttribute('data-i18n-ui', '');
    expect(document.body.innerHTML).toBe(english);
  });

  it('follows the nearest mark, also in what is added later', async () => {
    // The marks are nested: the ul holds data but its title is interface text, the second li is
    // interface text within it, and the b inside that is data again.
    const marked = `
      <ul data-i18n-skip="content" title="Players"><li title="Players">Players</li>
      <li data-i18n-ui><u>Players: Back</u><b data-i18n-skip>Players</b></li></ul><i data-i18n-sense="direction">Back</i>`;
    const shown = () => [...document.querySelectorAll('ul, li')].map((each) => each.getAttribute('title'));
    document.body.innerHTML = marked;
    setLanguage('es');
    new PageTranslator().apply();
    expect(normalise(document.body.textContent)).toBe('Players Jugadores: VolverPlayersDetrás');
    expect(shown()).toEqual(['Jugadores', 'Players', null]);

    const list = document.querySelector('ul')!;
    // The bare 'Back' lies within the list's data and stays, while the new button carries a mark
    // of its own.
    list.innerHTML = '<li>Back <button data-i18n-ui>Back</button></li>';
    await vi.waitFor(() => expect(list.textContent).toBe('Back Volver'));
  });

  it('changes what an option shows, and not what it stands for', () => {
    // Without a value attribute an option's value is its text, so a plain change of the text would
    // change select.value as well.
    document.body.innerHTML = '<select><option>Players</option></select>';
    startLanguage();
    setLanguage('es');
    new PageTranslator().apply();
    const select = document.querySelector('select')!;
    expect([select.textContent, select.value]).toEqual(['Jugadores', 'Players']);
  });

  it('takes only known codes, and fills the values of a row', () => {
    // Codes are case-sensitive, so 'ES' is refused and the page stays English.
    localStorage.setItem('qelt.ui.language.v1', 'ES');
    startLanguage();
    expect(document.documentElement.lang).toBe('en');
    // Zero counts as a value, and a placeholder that is given none stays in the text.
    expect(t('counts', { session: 0 })).toBe('Guest joins: 0 this session · {lifetime} lifetime');
    setLanguage('en-AU');
    expect([t('start'), t('stop')]).toEqual(['Start AFK Lobby', 'Knock off']);
    setLanguage('es');
    expect(t('counts', { session: 3, lifetime: 12 })).toBe('12 en total, 3 hoy');
    localStorage.setItem('qelt.ui.language.v1', 'xx');
    // Browsers send this event to the other documents of a site and not to the one that wrote, so
    // the test sends it itself. The unknown code is then replaced in storage.
    window.dispatchEvent(new StorageEvent('storage', { key: 'qelt.ui.language.v1' }));
    expect(localStorage.getItem('qelt.ui.language.v1')).toBe('en');
    expect(t('no such row')).toBe('no such row');
  });
});

/** Whether a translation has each placeholder of its key once, and no other brace. */
function keepsPlaceholders(key: string, translation: string): boolean {
  // Sorting makes the order irrelevant: '{1} en total, {0} hoy' yields '{0},{1}' just as its key
  // does, while a repeated '{0}' would differ.
  const braces = (text: string) => (text.match(/\{\d+\}|[{}]/g) ?? []).sort().join();
  return braces(key) === braces(translation);
}

// The slice leaves out 'en', which stands first in LANGUAGE_NAMES and has no file.
it.each(LOCALES.slice(1))('every text in %s has exactly the placeholders of its key', (language) => {
  const file = `${import.meta.dirname}/languages/${language}.json`;
  const texts: Record<string, string> = JSON.parse(readFileSync(file, 'utf8'));
  // Collects the offending entries, so that a failure lists them: an empty translation, a key that
  // normalise would change, or altered placeholders.
  const wrong = Object.entries(texts).filter(
    ([key, text]) => !text || key !== normalise(key) || !keepsPlaceholders(key, text),
  );
  expect(wrong).toEqual([]);
});
