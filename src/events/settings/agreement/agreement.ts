// The rules that buyers accept at checkout: named sections, and a sentence that links to them.
import i18next from "i18next";
import { isObject, readText } from "@/kernel/api/loose-values";
import { cleanHtml } from "@/kit/html/clean-html";

export interface Section {
  label: string;
  html: string;
}

export interface Agreement {
  /** The consent sentence. */
  mainLabel: string;
  htmlArray: Section[];
}

const say = (key: string, values: Record<string, unknown>) => i18next.t(`events:customTerms.${key}`, values);

function bodyOf(html: string): HTMLElement {
  const { body } = new DOMParser().parseFromString(cleanHtml(html), "text/html");
  for (const player of body.querySelectorAll("iframe")) player.remove();
  return body;
}

export const visibleText = (html: string): string =>
  bodyOf(html.replaceAll(/<\/(p|li|div|h\d)>|<br/gi, " $&"))
    .textContent.replaceAll(/\s+/g, " ")
    .trim();

/** What the checkout can show of it; "" where nothing visible is left. */
const sanitise = (html: string): string => (visibleText(html) ? bodyOf(html).innerHTML : "");

function toSection(stored: unknown, index: number): Section {
  const textOf = (value: unknown) => readText(value) ?? "";
  if (!isObject(stored)) return { label: say("sectionDefault", { number: index + 1 }), html: sanitise(textOf(stored)) };
  return { label: visibleText(textOf(stored.label)), html: sanitise(textOf(stored.html ?? stored.content)) };
}

export function normalizeCustomTerms(stored: unknown): Agreement {
  if (isObject(stored) && Array.isArray(stored.htmlArray)) {
    const entries = stored.htmlArray.filter((entry) => entry != null);
    return { mainLabel: readText(stored.mainLabel) ?? "", htmlArray: entries.map(toSection) };
  }
  const text = readText(stored);
  return { mainLabel: "", htmlArray: text ? [toSection(text, 0)] : [] };
}

export const referenceTo = (label: string): string => `{SECTION: ${label}}`;

/** The sentence in parts: those at odd places are the names that it refers to. */
export const splitSentence = (sentence: string): string[] =>
  sentence.split(/\{SECTION:\s*([^}]+)\}/i).map((part, place) => (place % 2 ? part.trim() : part));

export const referencesIn = (sentence: string): string[] => splitSentence(sentence).filter((_, place) => place % 2);

export function buildConsentSentence(sections: Section[]): string {
  const refs = sections.flatMap(({ label }) => (label ? [referenceTo(label)] : []));
  if (refs.length > 2) return say("agreeManyTerms", { refs: refs.slice(0, -1).join(", "), lastRef: refs.at(-1) });
  if (refs.length === 2) return say("agreeTwoTerms", { ref1: refs[0], ref2: refs[1] });
  return refs.length ? say("agreeOneTerm", { ref: refs[0] }) : "";
}

const isAutoSentence = ({ mainLabel, htmlArray }: Agreement): boolean =>
  !mainLabel || mainLabel === buildConsentSentence(htmlArray);

export function appendReference(written: string, label: string): string {
  const [sentence, ref] = [written.trim(), referenceTo(label)];
  if (!sentence) return say("agreeOneTerm", { ref });
  const [, head, ending] = /^(.*\{SECTION:[^}]+\})(\s*\.?)$/is.exec(sentence) ?? [];
  if (!head) return `${sentence} ${ref}.`;
  return `${head}${referencesIn(sentence).length === 1 ? " and " : ", and "}${ref}${ending || "."}`;
}

function withSections(agreement: Agreement, htmlArray: Section[], written = agreement.mainLabel): Agreement {
  return { htmlArray, mainLabel: isAutoSentence(agreement) ? buildConsentSentence(htmlArray) : written };
}

/** What a section is by now, after a colleague may have removed or rewritten some. */
export function currentSection({ htmlArray }: Agreement, { label, html }: Section): Section | undefined {
  const named = htmlArray.filter((one) => one.label === label);
  return named.find((one) => one.html === html) ?? named[0];
}

/** Adds a section, or puts it in the place of `old`, where that is still there. */
export function withSection(agreement: Agreement, draft: Section, old?: Section): Agreement {
  const { mainLabel, htmlArray } = agreement;
  const section = { label: visibleText(draft.label), html: sanitise(draft.html) };
  if (old && htmlArray.includes(old)) return withSections(agreement, htmlArray.with(htmlArray.indexOf(old), section));
  // Added already, by a save whose answer was lost.
  if (htmlArray.some(({ label, html }) => label === section.label && html === section.html)) return agreement;
  const isReferenced = referencesIn(mainLabel).includes(section.label);
  const written = isReferenced ? mainLabel : appendReference(mainLabel, section.label);
  return withSections(agreement, [...htmlArray, section], written);
}

export function withoutSection(agreement: Agreement, section: Section): Agreement {
  const removed = currentSection(agreement, section);
  return withSections(
    agreement,
    agreement.htmlArray.filter((one) => one !== removed),
  );
}

/** The key of the text that says why the agreement can't be saved. */
export function agreementProblem({ mainLabel, htmlArray }: Agreement): string | undefined {
  if (!mainLabel.trim()) return htmlArray.length ? "errorMainLabelRequired" : undefined;
  const texts = [mainLabel, ...htmlArray.flatMap(({ label, html }) => [label, html])];
  return texts.every(visibleText) ? undefined : "errorInvalidContent";
}

/** An agreement needs both a sentence and a section. */
export const toStored = (agreement: Agreement): Agreement | null =>
  agreement.mainLabel.trim() && agreement.htmlArray.length ? agreement : null;
