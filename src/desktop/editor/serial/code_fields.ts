/**
 * The values of records like `{ code: '@Ug…' }`. Each ends at the kind of quote that it began with: serials hold
 * backticks, and skins double quotes.
 */
export const codeFieldsIn = (text: string): string[] =>
  [...text.matchAll(/code:\s*(['"`])\s*((?:\\.|[^\\\n])*?)(?:\n\s*)?\1/g)].map(([, , value]) =>
    value!.replace(/\\(.)/g, '$1').trim(),
  );
