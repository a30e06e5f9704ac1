// These scripts run in the pages, as classic scripts: they import nothing but types.

interface Window {
  askForSimulator(question: {
    title: string;
    choices: readonly string[];
    proposal?: string;
  }): Promise<string | undefined>;
}
