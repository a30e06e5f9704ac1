import { type ESTree, parseSync } from 'vite';

type Node = ESTree.Node;

/** Stand for a part that varies at run time, until the parts are numbered. */
export const VALUE = '\u{e000}';
export const NUMBER = '\u{e001}';

/** A string or template of the code. */
export interface Literal {
  text: string;
  /** Its place says that it is put on the screen. */
  shown: boolean;
  /** It stands in a list, or among the arguments of a call: like the names of steps, events and search words. */
  listed: boolean;
}

/** Calls whose arguments nobody reads on the screen. */
const SILENT_CALL =
  /^(console\.\w+|RegExp|CustomEvent|Event|byId|maybeById|all|debug\w*|trace)$|\.(querySelector(All)?|closest|matches|includes|startsWith|endsWith|indexOf|split|has|get|test|setProperty|addEventListener|getPropertyValue)$|classList\.\w+$/;
/** Fields, variables and functions that hold what only code, searches or other programs read. */
const SILENT_NAME =
  /^(class|className|style|cssText|font|rel|selector|accept|headers|keywords|aliases|terms|\w*_(SELECTOR|PATTERN))$/;
/** As fields these name things for the code; a variable of such a name may hold a line, or the answer to a question. */
const SILENT_FIELD = /^(id|key|target)$/;
const SHOWN_NAME = /^(text|textContent|label|title|placeholder|aria-label|message|hint|setText|setLine)$/;
const NUMERIC =
  /length|size|(?<!ac)count(?!ed|Text)|total|number|toLocale|Math\.|[-+] |^(n|\w*(done|added|sent|shown|changed|removed|skipped|failed|found|updated|selected|loaded|left|seconds|valid|copies|empty|alive))$/i;
const LISTS = ['elements', 'arguments', 'object'];
const LIST_NAME = /^(name|words)$/;
/** A template with many choices is left to its placeholders. */
const MOST_VARIANTS = 12;

/** The strings and templates of a module that may reach the screen. A choice between texts gives each of them. */
export function literalsOf(file: string, code: string): Literal[] {
  const found: Literal[] = [];
  /** Lower-case words that a value is compared with name a case of it for the code, wherever else they stand. */
  const names = new Set<string>();
  const written = (node: Node) => code.slice(node.start, node.end);

  const variants = (node: Node): string[] => {
    if (isString(node)) return [node.value];
    if (node.type === 'ParenthesizedExpression') return variants(node.expression);
    if (node.type === 'ConditionalExpression') return [node.consequent, node.alternate].flatMap(variants);
    if (hasFallbackText(node)) return [node.left, node.right].flatMap(variants);
    if (isJoin(node)) return joined([variants(node.left), variants(node.right)]);
    if (node.type === 'TemplateLiteral') {
      const parts = node.expressions.map(variants);
      return joined(node.quasis.flatMap(({ value }, at) => [[value.cooked ?? ''], parts[at] ?? ['']]));
    }
    visit(node, false, false);
    const value = written(node);
    const isNumber = NUMERIC.test(value.replace(/^\w+\./, '')) || code.includes(`{${value} === 1 ?`);
    return [isNumber ? NUMBER : VALUE];
  };

  const visit = (node: Node, shown: boolean, listed: boolean): void => {
    if (isString(node) || isJoin(node) || node.type === 'TemplateLiteral') {
      found.push(...variants(node).map((text) => ({ text, shown, listed })));
      return;
    }
    if (/^(Import|ExportAll|TS(?!As|Satisfies|NonNull))/.test(node.type)) return;
    const name = nameOf(node, written);
    const isCall = node.type === 'CallExpression' || node.type === 'NewExpression';
    const silent = isCall ? SILENT_CALL.test(name) : isSilentName(name, node);
    const passesOn = node.type === 'ConditionalExpression' || node.type === 'LogicalExpression';
    for (const [field, child] of childrenOf(node)) {
      if (node.type === 'BinaryExpression' && isString(child) && /^[a-z]/.test(child.value))
        names.add(child.value);
      if (isCompared(node, field) ? isString(child) : silent && field !== 'callee' && !isFunction(child))
        continue;
      const lists = LISTS.includes(field) || LIST_NAME.test(name);
      visit(child, SHOWN_NAME.test(name) || (shown && passesOn), lists || (listed && passesOn));
    }
  };

  visit(parseSync(file, code).program, false, false);
  return found.filter(({ text, shown }) => shown || !names.has(text));
}

function isString(node: Node): node is ESTree.StringLiteral {
  return node.type === 'Literal' && typeof node.value === 'string';
}

function isFunction(node: Node): boolean {
  return node.type === 'ArrowFunctionExpression' || node.type === 'FunctionExpression';
}

function isSilentName(name: string, node: Node): boolean {
  return SILENT_NAME.test(name) || (node.type !== 'VariableDeclarator' && SILENT_FIELD.test(name));
}

/** A value with words that stand in for it when it is missing. */
function hasFallbackText(node: Node): node is ESTree.LogicalExpression {
  const isChoice = node.type === 'LogicalExpression' && node.operator !== '&&';
  return isChoice && isString(node.right) && /[a-z]{3}/.test(node.right.value);
}

/** A sum that has a text in it. */
function isJoin(node: Node): node is ESTree.BinaryExpression {
  if (node.type !== 'BinaryExpression' || node.operator !== '+') return false;
  return [node.left, node.right].some(
    (side) => isString(side) || side.type === 'TemplateLiteral' || isJoin(side),
  );
}

function joined(parts: string[][]): string[] {
  return parts.reduce((texts, choices) => {
    const fitting = texts.length * choices.length > MOST_VARIANTS ? [VALUE] : choices;
    return texts.flatMap((text) => fitting.map((choice) => text + choice));
  });
}

/** What a value is given to: a field, a variable or a function. */
function nameOf(node: Node, written: (node: Node) => string): string {
  if (node.type === 'Property') return written(node.key).replaceAll("'", '');
  if (node.type === 'VariableDeclarator') return node.id.type === 'Identifier' ? node.id.name : '';
  if (node.type === 'AssignmentExpression') return written(node.left).split('.').at(-1)!;
  return node.type === 'CallExpression' || node.type === 'NewExpression' ? written(node.callee) : '';
}

function isCompared(node: Node, field: string): boolean {
  return node.type === 'BinaryExpression' || ['key', 'property', 'test', 'source'].includes(field);
}

function childrenOf(node: Node): [field: string, child: Node][] {
  return Object.entries(node).flatMap(([field, value]) =>
    [value]
      .flat()
      .filter((child) => typeof child?.type === 'string')
      .map((child): [string, Node] => [field, child]),
  );
}
