/** A look of the editor. Its id is also the class of the page's body; its colours are in `themes.css`. */
export interface Theme {
  id: string;
  label: string;
  /** What drifts over the page, parted by blanks. A symbol that stands twice comes twice as often. */
  particles: string;
  /** Offered only once it was unlocked in the credits. */
  hidden?: boolean;
}

/** The look of a first start. */
const DEFAULT_THEME: Theme = {
  id: 'theme-default',
  label: '⚙️ Basic Default',
  particles: '⚙️ 🔧 ✨ ⭐ 🌟',
};

/** All themes, in the order in which they are offered. */
export const THEMES: readonly Theme[] = [
  DEFAULT_THEME,
  { id: 'theme-plain', label: '📄 Plain (No Animations)', particles: '' },
  { id: 'theme-frozen', label: '🧊 Arctic Blast', particles: '❄ ❅ ❆ ✦ ✧' },
  { id: 'theme-hellforge', label: '🔥 Inferno Flame', particles: '🔥 ✨ 💫 ⭐ 🌟' },
  { id: 'theme-shadowforge', label: '⚡ Void Shadow', particles: '⚡ 💠 🔮 🌌 ✨' },
  { id: 'theme-blastforge', label: '💣 Explosive Burst', particles: '💣 ✨ 💥 ⭐ 🌟' },
  { id: 'theme-medforge', label: '🏥 Healing Spring', particles: '🏥 ✨ 💚 ⭐ 🌟' },
  { id: 'theme-barrforge', label: '🛡️ Fortress Shield', particles: '🛡️ ✨ 💙 ⭐ 🌟' },
  { id: 'theme-master', label: '⚡ Legendary Gold', particles: '⚡ ✨ ⭐ 🌟 💫' },
  { id: 'theme-save', label: '💾 Mystic Vault', particles: '💾 🔐 🔒 ✨ 💫 ⭐ 🌟' },
  ...[
    { id: 'theme-wrenchmoor', label: '🛴🧰 Wrenchmoor Toolbox 🛴🧰', particles: '🛴 🧰 ✨ 💫 ⭐ 🌟 💎' },
    { id: 'theme-midnight', label: '🌙 Midnight Blue', particles: '🌙 ⭐ 🌟 ✨ 💫 🌠 💎' },
    { id: 'theme-dorvane', label: '⚡🌌 Cosmic Plasma Forge', particles: '⚡ 🌌 ✨ 💫 ⭐ 🌟 💎 🔥 💜 💙' },
    { id: 'theme-ombra', label: '🕷️ Ombra', particles: '🕷️ 🐍 ☠️ 💀 🦠 🧪 ⚡ 💚 🌑 ⚫' },
    { id: 'theme-brindle', label: '🔥💀 Deredovorid', particles: '🔥 💀 ☠️ ⚡ 💥 🌋 🔥 💀 ⚰️ 🔥' },
    { id: 'theme-mirlo', label: '💖 Gildnest Queen', particles: '🦄 ✨ 💫 ⭐ 🌟 🔮' },
  ].map((theme) => ({ ...theme, hidden: true })),
];

/** The theme with this id; the default for an id that no theme has. */
export const themeOf = (id: string | null) => THEMES.find((theme) => theme.id === id) ?? DEFAULT_THEME;
