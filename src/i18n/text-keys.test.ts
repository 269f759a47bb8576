// Resolves every text key that the code spells out against en-GB. Typed keys would make the type check six times slower.
import { readdirSync, readFileSync } from "node:fs";
import { parseAst } from "rolldown/parseAst";
import { expect, test } from "vitest";

// oxlint-disable-next-line typescript/no-explicit-any -- a syntax tree is walked without its two hundred node types
type Node = Record<string, any>;

/** What a `t` was made with. One that is handed in may come from anywhere, unless its type names a catalogue. */
interface Translator {
  /**
   * Without a catalogue, a key counts as known if any catalogue has it.
   */
  catalogue?: string;
  prefix?: string;
}

const catalogues = new Map(
  readdirSync("locales/en-GB")
    .filter((file) => file.endsWith(".json"))
    .map((file) => [file.slice(0, -5), new Set(keysOf(JSON.parse(readFileSync(`locales/en-GB/${file}`, "utf8"))))]),
);

/** With their sections, and without their endings for a number, a context or both. */
function keysOf(texts: object, prefix = ""): string[] {
  // `guest_male_one` gives itself, `guest_male` and `guest`, since code names only the part before
  // the endings.
  return Object.entries(texts).flatMap(([name, value]) => [
    prefix + name,
    prefix + name.replace(/_[^_]+$/, ""),
    prefix + name.replace(/(_[^_]+){2}$/, ""),
    ...(typeof value === "object" && value ? keysOf(value, `${prefix + name}.`) : []),
  ]);
}

/**
 * A catalogue named in the key, as in "common:tryAgain", goes before the translator's own. When
 * neither names one, the key may also be the tail of a longer key, because the translator's prefix
 * may be unknown: "title" then matches "errorPage.title".
 */
function isKnown(written: string, { catalogue, prefix }: Translator): boolean {
  const full = prefix ? `${prefix}.${written}` : written;
  const [named, key] = full.includes(":") ? (full.split(":") as [string, string]) : [catalogue, full];
  if (named) return !!catalogues.get(named)?.has(key);
  const all = [...catalogues.values()];
  return all.some((keys) => keys.has(key)) || all.some((keys) => [...keys].some((each) => each.endsWith(`.${key}`)));
}

const textOf = (node?: Node): string | undefined => (typeof node?.value === "string" ? node.value : undefined);
/**
 * Works on object literals and on destructuring patterns alike, as both keep their entries in
 * `properties`. That is how `{ t }` is found in a parameter or a declaration.
 */
const optionOf = (options: Node | undefined, name: string): Node | undefined =>
  options?.properties?.find((property: Node) => property.key?.name === name)?.value;

/** Both keys of a choice; of `status.${status}` the section. */
function keysIn(node?: Node): string[] {
  // Only the text before the first placeholder counts, up to its last dot: `a.b.${x}` gives "a.b".
  // A template without a dot there gives no key and isn't checked.
  if (node?.type === "ConditionalExpression") return [...keysIn(node.consequent), ...keysIn(node.alternate)];
  const key = node?.type === "TemplateLiteral" ? /^(.+)\./.exec(node.quasis[0].value.cooked)?.[1] : textOf(node);
  return key ? [key] : [];
}

function translatorOf([names, options]: (Node | undefined)[]): Translator {
  const prefix = optionOf(options, "keyPrefix");
  // A prefix that is computed can't be resolved, so the translator is treated as one of unknown
  // origin.
  if (prefix && !textOf(prefix)) return {};
  return { catalogue: names ? textOf(names.elements?.[0] ?? names) : "common", prefix: textOf(prefix) };
}

/**
 * Walks the tree depth first and yields the unknown keys as they are written, without their
 * prefix. A function gets a copy of the translators around it, so that its own `t` doesn't reach
 * its neighbours; other nodes share the map, so that a declaration is known to the statements
 * after it.
 */
function* unknownKeys(node: Node, outer: Map<string, Translator>): Generator<string> {
  const scope = node.params?.length >= 0 ? new Map(outer) : outer;
  for (const parameter of Array.isArray(node.params) ? node.params : []) {
    // Takes a parameter called `t` as well as one that destructures `t`. Without a type argument
    // it replaces an outer `t` with one of unknown origin.
    if (parameter.name !== "t" && !optionOf(parameter, "t")) continue;
    const [catalogue, prefix] = parameter.typeAnnotation?.typeAnnotation.typeArguments?.params ?? [];
    scope.set("t", { catalogue: textOf(catalogue?.literal), prefix: textOf(prefix?.literal) });
  }
  // The name comes from the pattern's value, so `{ t: translate }` registers "translate".
  if (node.init?.callee?.name === "useTranslation")
    scope.set(optionOf(node.id, "t")?.name, translatorOf(node.init.arguments));

  if (node.type === "CallExpression") {
    const { callee, arguments: values } = node;
    const isGlobal = callee.property?.name === "t" && /^i18n(ext)?$/.test(callee.object.name);
    const translator = isGlobal ? { catalogue: "common" } : scope.get(callee.name ?? "");
    const named = optionOf(values[1], "ns");
    // A call that brings its own fallback text may name a key that no catalogue has.
    const hasFallback = textOf(values[1]) !== undefined || optionOf(values[1], "defaultValue");
    if (translator && !hasFallback)
      yield* keysIn(values[0]).filter(
        (key) => !isKnown(key, { ...translator, ...(named && { catalogue: textOf(named) }) }),
      );
  }
  // `flat` lets single children and lists of them go through one loop, and the check for a type
  // leaves out names, positions and other plain values.
  for (const child of Object.values(node).flat()) if (child?.type) yield* unknownKeys(child, scope);
}

const unknownKeysIn = (code: string, lang: "ts" | "tsx") => [...unknownKeys(parseAst(code, { lang }), new Map())];

test("a key is looked up in the catalogue and the section of its own `t`", () => {
  const code = `
    function A() { const { t } = useTranslation(); return [t("errorPage.title"), t(a ? "tryAgain" : "nope")]; }
    function B() { const { t } = useTranslation("common", { keyPrefix: "errorPage" }); return [t("title"), t("tryAgain")]; }
    const c = (t: TFunction<"nav">) => [t("common:tryAgain"), t("errorPage.title"), t(\`nothing.\${a}\`)];`;
  // "errorPage.title" passes in `A` but not in `c`, whose `t` reads "nav". In `B` the prefix turns
  // "tryAgain" into "errorPage.tryAgain", which doesn't exist.
  expect(unknownKeysIn(code, "ts")).toEqual(["nope", "tryAgain", "errorPage.title", "nothing"]);
});

test("every key that the code spells out has a text", { timeout: 60_000 }, () => {
  const files = readdirSync("src", { recursive: true, encoding: "utf8" }).filter((file) =>
    /(?<!\.test)\.tsx?$/.test(file),
  );
  const unknown = files.flatMap((file) => {
    const code = readFileSync(`src/${file}`, "utf8");
    // Parsing is the slow part, so files that can't contain a translation call are passed over by
    // a plain search first.
    const keys = /\bt\(|useTranslation/.test(code) ? unknownKeysIn(code, file.endsWith("x") ? "tsx" : "ts") : [];
    return keys.map((key) => `src/${file}: ${key}`);
  });
  expect(unknown).toEqual([]);
});
