import { latestNumberIn } from '../dom/number_fields';
import type { AfkLobbyConfig } from './afk_lobby';

/** How a page's field for a setting is read, and how it shows a stored value. */
interface SettingField<Value> {
  read(): Value;
  show(value: Value | null | undefined): void;
}

/** The fields of the settings that a page offers, in the order in which they are stored. Each is read and shown again. */
export type SettingFields<Name extends keyof AfkLobbyConfig> = {
  [Each in Name]: SettingField<NonNullable<AfkLobbyConfig[Each]>>;
};

const field = (selector: string) => document.querySelector<HTMLInputElement>(selector)!;

/** A check box. One that is `usual` is ticked unless the settings say otherwise. */
export const checkField = (selector: string, usual = false): SettingField<boolean> => ({
  read: () => field(selector).checked,
  show: (value) => {
    field(selector).checked = usual ? value !== false : value === true;
  },
});

/** A text or a choice. `sound` turns what is stored into something that the field can show. */
export const textField = (selector: string, sound = (value: string) => value): SettingField<string> => ({
  read: () => field(selector).value,
  show: (value) => {
    field(selector).value = sound(value ?? '');
  },
});

/** A number, which is never missing or 0 where it has another usual value. */
export const numberField = (selector: string, usual: () => number): SettingField<number> => ({
  read: () => latestNumberIn(field(selector)),
  show: (value) => {
    field(selector).value = String(value || usual());
  },
});

/** The settings as the fields show them. */
export const readSettings = (fields: object): AfkLobbyConfig =>
  Object.fromEntries(Object.entries(fields).map(([name, { read }]) => [name, read()]));

/** Shows settings in their fields. */
export function showSettings(fields: object, config: AfkLobbyConfig): void {
  for (const [name, { show }] of Object.entries(fields)) show(config[name as keyof AfkLobbyConfig]);
}
