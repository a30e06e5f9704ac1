import { byId, make } from '../../../shared/dom/elements';

const FALLING = 100;
const FLOATING = 12;
const TEXT_FIELDS =
  'textarea, [contenteditable="true"], input:not([type="checkbox"], [type="radio"], [type="file"])';

const between = (low: number, high: number) => low + (high - low) * Math.random();
const layers = () => [byId('backdropEffect'), byId('headerParticles')];

/** Most fall near the edges, where the page has less to read. In per cent. */
function fallingColumn(): number {
  if (Math.random() >= 0.6) return between(20, 80);
  return Math.random() < 0.5 ? between(0, 20) : between(80, 100);
}

const falling = () => ({
  left: `${fallingColumn()}%`,
  top: `${between(-50, innerHeight + 50)}px`,
  animationDuration: `${between(5, 15)}s`,
  animationDelay: `${between(0, 5)}s`,
  fontSize: `${between(0.8, 1.6)}em`,
  opacity: String(between(0.4, 0.8)),
});

const floating = () => ({
  left: `${between(5, 95)}%`,
  top: `${between(5, 95)}%`,
  animationDuration: `${between(4, 8)}s`,
  animationDelay: `${between(0, 6)}s`,
});

/** Fills the backdrop and the header anew; without symbols both stay empty. No script runs while they move. */
export function showParticles(symbols: readonly string[]): void {
  const scatter = (count: number, name: string, style: () => Partial<CSSStyleDeclaration>) =>
    Array.from({ length: symbols.length ? count : 0 }, () => {
      const particle = make('span', { class: name, text: symbols[Math.floor(between(0, symbols.length))]! });
      Object.assign(particle.style, style());
      return particle;
    });
  byId('backdropEffect').replaceChildren(...scatter(FALLING, 'particle', falling));
  byId('headerParticles').replaceChildren(...scatter(FLOATING, 'header-snowflake', floating));
}

/** Particles stand still while the user is in a text field, and while nobody sees the page. */
export function wireParticleRest(): void {
  const update = () => {
    const rest = document.hidden || Boolean(document.activeElement?.matches(TEXT_FIELDS));
    for (const layer of layers()) layer.classList.toggle('resting', rest);
  };
  for (const type of ['focusin', 'focusout', 'visibilitychange']) document.addEventListener(type, update);
  update();
}
