import type { CodeSubmission, HostReply } from '../../../../bridges/desktop_contract';
import type { Unknown } from '../../../../shared/outcome';
import { pretty } from '../../../../shared/text';

/** The form's texts, in the order in which they are sent. */
export const FIELDS = [
  'listing',
  'dlc',
  'name',
  'creator',
  'type',
  'category',
  'rarity',
  'base85',
  'deserialized',
  'notes',
] as const;

export type Field = (typeof FIELDS)[number];
export type Values = Record<Field, string>;
type Picture = Pick<File, 'name' | 'type' | 'size'>;

const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/webp'];

/** A file's size for people; a kibibyte that is begun counts. */
export const sizeOf = ({ size }: Picture) => `${Math.ceil(size / 1024)} KB`;

/** What would be sent, a value a line. */
export function formatRyxSubmitPayloadPreview(values: Values, picture?: Picture): string {
  const image = picture ? `${picture.name} (${picture.type || 'unknown type'}, ${sizeOf(picture)})` : '';
  return Object.entries({ action: 'submit', ...values, image })
    .filter(([, value]) => value)
    .map(([key, value]) => `${key}: ${value}`)
    .join('\n');
}

/** Why the form can't be sent; empty when it can. */
export function validateRyxSubmitForm(values: Values, picture?: Picture): string {
  const given = {
    listing: values.listing,
    name: values.name,
    creator: values.creator,
    type: values.type || !values.category,
    'base85 or deserialized': values.base85 || values.deserialized,
    image: picture,
  };
  const missing = Object.entries(given).flatMap(([name, value]) => (value ? [] : [name]));
  const unsupported = picture?.type && !PICTURE_TYPES.includes(picture.type.toLowerCase());
  return [
    missing.length && `Required before submission: ${missing.join(', ')}.`,
    unsupported && 'Image must be PNG, JPEG, or WebP.',
  ]
    .filter(Boolean)
    .join(' ');
}

/** All that the outside catalogue answered. */
export function formatRyxSubmitResult(
  reply: Exclude<HostReply<'submitRyxCode'>, Unknown>,
  { imageName }: CodeSubmission,
): string {
  const facts = [
    `Submitted: ${new Date().toLocaleString()}`,
    `Endpoint: ${reply.endpoint || 'unknown'}`,
    `HTTP status: ${typeof reply.status === 'number' ? reply.status : 'unknown'}`,
    `Result: ${reply.ok ? 'success / accepted by endpoint' : 'failed or rejected'}`,
    `Message: ${reply.message || 'No message returned.'}`,
    imageName && `Image sent: ${imageName}`,
    reply.editUrl && `Edit URL: ${reply.editUrl}`,
    reply.published !== undefined && `Published immediately: ${reply.published ? 'yes' : 'no'}`,
  ];
  return `${facts.filter(Boolean).join('\n')}\n\nRaw API response:\n${pretty(reply.data || reply.rawText || reply)}`;
}
