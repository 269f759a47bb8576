// What `npm run texts` does. scripts/texts.mjs says how to call it.
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { parseArgs } from "node:util";
import { pluralGroup } from "../../src/i18n/fill-gaps.ts";
import { SUPPORTED_LANGUAGES } from "../../src/i18n/languages.ts";
import { faultOf, findFaults, neededTexts, type FlatTexts } from "./faults.ts";
import { termsIn } from "./glossary.ts";
import { catalogueNames, readTexts, writeTexts } from "./files.ts";

/** All but the one that the others are translated from. */
const LANGUAGES = SUPPORTED_LANGUAGES.map(({ code }) => code).filter((code) => code !== "en-GB");

const lineOf = (name: string, key: string, text: string) => `${name}:${key} = ${text.replaceAll("\n", "\\n")}`;

/** Counts for each language what is missing or extra, and names each text that is wrong. */
function check(): void {
  let isWhole = true;
  const tell = (line: string) => {
    isWhole = false;
    console.log(line);
  };
  for (const language of LANGUAGES) {
    const faults = catalogueNames().map((name) => ({
      name,
      ...findFaults(readTexts(language, name), readTexts("en-GB", name), language),
    }));
    for (const kind of ["missing", "extra"] as const) {
      const found = faults.filter((each) => each[kind].length).map((each) => `${each.name} ${each[kind].length}`);
      if (found.length) tell(`${language}: ${kind}: ${found.join(", ")}`);
    }
    for (const { name, wrong } of faults) for (const fault of wrong) tell(`${language}: ${name}:${fault}`);
  }
  if (isWhole) console.log("Every language has every text.");
}

/** How a language has already translated each English text, wherever it stands. */
function knownTranslations(language: string): Map<string, Set<string>> {
  const known = new Map<string, Set<string>>();
  for (const name of catalogueNames()) {
    const needed = neededTexts(readTexts("en-GB", name), language);
    for (const [key, text] of Object.entries(readTexts(language, name))) {
      const id = idOf(key, needed[key] ?? "");
      known.set(id, (known.get(id) ?? new Set()).add(text));
    }
  }
  return known;
}

/** An English text with its plural form, since Russian has several translations of one English plural. */
const idOf = (key: string, english: string) => `${/_(?:zero|one|two|few|many|other)$/.exec(key)?.[0] ?? ""} ${english}`;

/** Takes the translations of the same English elsewhere. Not of single words, which agree with their noun. */
function takeKnown(language: string, names: string[]): void {
  const known = knownTranslations(language);
  for (const name of names) {
    const [texts, english] = [readTexts(language, name), readTexts("en-GB", name)];
    const needed = neededTexts(english, language);
    const found = findFaults(texts, english, language).missing.flatMap((key) => {
      const [text, ...others] = known.get(idOf(key, needed[key]!)) ?? [];
      const isSure = text !== undefined && !others.length && needed[key]!.includes(" ");
      return isSure && !faultOf(key, text, english, language) ? [[key, text]] : [];
    });
    if (!found.length) continue;
    writeTexts(language, name, { ...texts, ...(Object.fromEntries(found) as FlatTexts) });
    console.log(`${name}: ${found.length}`);
  }
}

/** The missing texts in English, each with its translations elsewhere and the words that the glossary has for it. */
function listMissing(language: string, names: string[]): void {
  const known = knownTranslations(language);
  let number = 0;
  for (const name of names) {
    const english = readTexts("en-GB", name);
    const needed = neededTexts(english, language);
    for (const key of findFaults(readTexts(language, name), english, language).missing) {
      console.log(`${++number} ${lineOf(name, key, needed[key]!)}`);
      const elsewhere = known.get(idOf(key, needed[key]!));
      if (elsewhere) console.log(`#   elsewhere: ${[...elsewhere].join(" | ").replaceAll("\n", "\\n")}`);
      for (const { en, sense, [language]: word } of termsIn(needed[key]!, language))
        console.log(`#   ${en}${sense ? ` (${sense})` : ""}: ${word}`);
    }
  }
}

/** Takes lines as `listMissing` prints them, with translations in place of the English. Refuses those with a fault. */
function put(language: string, file: string): void {
  const answers = new Map<string, FlatTexts>();
  for (const line of readFileSync(file, "utf8").split(/\r?\n/)) {
    if (!line.trim() || line.startsWith("#")) continue;
    const [, name = "", key = "", answer = ""] = /^(?:\d+ )?([\w-]+):(\S+) = (.*)$/.exec(line) ?? [];
    const text = answer.replaceAll("\\n", "\n");
    const english = catalogueNames().includes(name) ? readTexts("en-GB", name) : {};
    const fault = key ? faultOf(key, text, english, language) : "isn't a line of the form «catalogue:key = text»";
    if (fault) {
      console.error(`Refused: ${line}\n  ${fault}`);
      process.exitCode = 1;
    } else answers.set(name, { ...answers.get(name), [key]: text });
  }
  for (const [name, texts] of answers) writeTexts(language, name, { ...readTexts(language, name), ...texts });
}

/** The places where a language or its English has a word. */
function listPlaces(language: string, names: string[], word: string): void {
  for (const name of names) {
    const english = readTexts("en-GB", name);
    for (const [key, text] of Object.entries(readTexts(language, name)))
      if (`${text}\n${english[key]}`.toLowerCase().includes(word.toLowerCase())) {
        console.log(lineOf(name, key, text));
        if (english[key]) console.log(`#   ${english[key].replaceAll("\n", "\\n")}`);
      }
  }
}

const git = (...command: string[]) =>
  execFileSync("git", command, { encoding: "utf8", maxBuffer: 1e9, stdio: ["ignore", "pipe", "ignore"] }).trimEnd();

/** Takes out the translations of English texts that say something else than before, or are gone. */
function dropOutdated(since: string, kept: string[]): void {
  const readThen = (path: string) => {
    try {
      return git("show", `${since}:${path}`);
    } catch {
      return undefined;
    }
  };
  for (const name of catalogueNames()) {
    const [then, now] = [readTexts("en-GB", name, readThen), readTexts("en-GB", name)];
    const nameOf = (key: string) => (pluralGroup(key, then) ?? pluralGroup(key, now))?.name ?? key;
    const changed = Object.keys(then).filter((key) => then[key] !== now[key] && !kept.includes(`${name}:${key}`));
    const outdated = new Set(changed.map(nameOf));
    for (const key of changed) console.log(lineOf(name, key, now[key] ?? "(gone)"));
    for (const language of changed.length ? LANGUAGES : []) {
      const own = Object.entries(readTexts(language, name));
      const upToDate = own.filter(([key]) => !outdated.has(nameOf(key)));
      if (upToDate.length < own.length) writeTexts(language, name, Object.fromEntries(upToDate));
    }
  }
}

export function run(args: string[]): void {
  const { values, positionals } = parseArgs({
    args,
    allowPositionals: true,
    options: {
      put: { type: "string" },
      term: { type: "string" },
      known: { type: "boolean" },
      reworded: { type: "boolean" },
      keep: { type: "string", multiple: true, default: [] },
    },
  });
  if (values.reworded) {
    const before = git("branch", "--show-current") === "main" ? "HEAD~1" : git("merge-base", "main", "HEAD");
    return dropOutdated(positionals[0] ?? before, values.keep);
  }
  const [language, ...names] = positionals;
  if (!language) return check();
  if (!LANGUAGES.includes(language)) throw new Error(`"${language}" is none of: ${LANGUAGES.join(", ")}`);
  const asked = names.length ? names : catalogueNames();
  if (values.put) put(language, values.put);
  else if (values.known) takeKnown(language, asked);
  else if (values.term) listPlaces(language, asked, values.term);
  else listMissing(language, asked);
}
