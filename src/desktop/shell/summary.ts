/** A line of facts. Each is written whole, as the translator takes them one by one; absent ones are left out. */
export const summary = (...facts: (string | false | undefined)[]) => facts.filter(Boolean).join(' | ');
