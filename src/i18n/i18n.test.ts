// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Catalogue } from './catalogue';
import { loadCatalogue, REVIEWED_KEYS } from './catalogue';
import { PageTranslator } from './page_translator';
import { Phrases } from './phrases';
import { setLanguage, startLanguage, t } from './runtime';

const entry = (es: string) => ({
  es,
  fr: `fr ${es}`,
  'pt-BR': `pt ${es}`,
  de: `de ${es}`,
  nl: `nl ${es}`,
  'en-AU': es,
});
const CATALOGUE: Catalogue = {
  '0 selected': entry('nada elegido'),
  'Add {0}': entry('Añadir {0}'),
  'Community library': entry('Biblioteca'),
  'Connected to {0} on {1}.': entry('En {1}: {0}.'),
  'Max level': entry('Nivel tope'),
  'Pair {0}{1}': entry('Par {0}-{1}'),
  Players: entry('Jugadores'),
  'Start AFK Lobby': entry('Arranca'),
};

describe('phrases', () => {
  const phrases = new Phrases(CATALOGUE);
  it.each([
    ['Players', 'Jugadores'],
    ['players', 'players'],
    ['0 selected', 'nada elegido'],
    ['1,204 selected', '1,204 seleccionados'],
    ['3 item(s) selected · Community library', '3 objetos seleccionados · Biblioteca'],
    ['Connected to Ana on on PC.', 'En on PC: Ana.'],
    ['Add Players', 'Añadir Players'],
    ['Pair one', 'Par -one'],
    ['Add @Ugr$ABCDEF', 'Add @Ugr$ABCDEF'],
    ['constructor', 'constructor'],
  ])('%s → %s', (text, translation) => {
    expect(phrases.translate(text, 'es')).toBe(translation);
    expect(phrases.translate(text, 'en')).toBe(text);
  });
});

describe('a page', () => {
  beforeEach(() => {
    document.documentElement.removeAttribute('data-qelt-language-surface');
    localStorage.clear();
    document.body.innerHTML = `
      <select data-language-selector><option value="en">English</option><option value="es">Español</option></select>
      <h1>  Players\n </h1><p data-i18n-skip>Players</p><button title=" Players " id="afkStart">Go</button>
      <label><input type="checkbox" data-afk="level"> top level</label>
      <select id="targetSelect"><option value="">Players</option><option value="1|Players">Players</option></select>
      <p id="line"></p>`;
  });
  afterEach(() => setLanguage('en'));

  it('is translated in place, follows its own code, and comes back as it was written', async () => {
    startLanguage(CATALOGUE);
    const english = document.body.innerHTML;
    const translator = new PageTranslator(CATALOGUE);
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
    expect(
      [...document.querySelectorAll('#targetSelect option')].map((option) => option.textContent),
    ).toEqual(['Jugadores', 'Players']);

    document.querySelector('#line')!.textContent = 'Connected to Ana on PC.';
    await vi.waitFor(() => expect(document.querySelector('#line')!.textContent).toBe('En PC: Ana.'));
    expect(translator.audit()).toContainEqual({
      source: 'Connected to Ana on PC.',
      key: 'Connected to {0} on {1}.',
    });

    document.querySelector('#line')!.textContent = '';
    setLanguage('en');
    expect(document.body.innerHTML).toBe(english);
  });

  it('changes what an option shows, and not what it stands for', () => {
    document.body.innerHTML = '<select><option>Players</option></select>';
    startLanguage(CATALOGUE);
    setLanguage('es');
    new PageTranslator(CATALOGUE).apply();
    const select = document.querySelector('select')!;
    expect([select.textContent, select.value]).toEqual(['Jugadores', 'Players']);
  });

  it('takes only known codes, and fills the values of a row', () => {
    localStorage.setItem('qelt.ui.language.v1', 'ES');
    startLanguage(CATALOGUE);
    expect(document.documentElement.lang).toBe('en');
    expect(t('counts', { session: 0 })).toBe('Guest joins: 0 this session · {lifetime} lifetime');
    setLanguage('en-AU');
    expect(t('start')).toBe('Arranca');
    window.dispatchEvent(new StorageEvent('storage', { key: 'qelt.ui.language.v1', newValue: 'xx' }));
    expect(localStorage.getItem('qelt.ui.language.v1')).toBe('en');
    expect(t('no such row')).toBe('no such row');
  });
});

it('every entry of the catalogue keeps the placeholders of its key and has all languages', () => {
  const catalogue = loadCatalogue();
  const keys = Object.keys(catalogue);
  expect(keys).toEqual([...keys].sort((a, b) => (a < b ? -1 : 1)));
  expect(keys).toEqual(expect.arrayContaining([...REVIEWED_KEYS]));
  const braces = (text: string) => (text.match(/\{[^}]*\}?/g) ?? []).sort().join();
  const wrong = Object.entries(catalogue).filter(
    ([key, texts]) =>
      /^\{\d\}/.test(key) || Object.values(texts).some((text) => !text || braces(text) !== braces(key)),
  );
  expect(wrong).toEqual([]);
});
