import type { CodeSubmission, HostReply } from '../../../../bridges/desktop_contract';
import type { LineKind } from '../../../../shared/dom/status_text';
import { isUnknown, type Unknown, unknownText } from '../../../../shared/outcome';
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
function formatRyxSubmitResult(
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

interface Outcome {
  line: string;
  kind: LineKind;
  /** For the box "Submission Result". */
  details: string;
}

/** How a submission ended, for the user. */
export function submissionOutcome(reply: HostReply<'submitRyxCode'>, payload: CodeSubmission): Outcome {
  if (isUnknown(reply)) {
    const line = unknownText('The code may have been submitted to RYX.', reply);
    return { line, kind: 'warning', details: line };
  }
  if (!reply.ok && reply.failure !== 'refused') {
    const details = `RYX submission failed:\n${reply.message}`;
    return { line: `RYX submission failed: ${reply.message}`, kind: 'bad', details };
  }
  const details = formatRyxSubmitResult(reply, payload);
  if (!reply.ok) return { line: reply.message || 'RYX submission failed.', kind: 'bad', details };
  const address = reply.editUrl ? ` Edit URL: ${reply.editUrl}` : '';
  return { line: `Submitted to RYX Pending for developer review.${address}`, kind: 'ok', details };
}
