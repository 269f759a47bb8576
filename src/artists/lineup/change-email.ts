import type { TFunction } from "i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { escapeHtml } from "@/kit/values/escape-html";
import { isToCome } from "../event-clock";
import type { LineupEntry, LineupSet, PublishChanges } from "./lineup";

/** "Fri, 12 Jun, 21:30, Main Hall": by the event's clock. */
export function writeSetTime({ startsAt, stageName }: LineupSet, locale: string, none: string): string {
  const when = getFormat(locale).shortVenueTime(startsAt, { fallback: none });
  return stageName ? `${when}, ${stageName}` : when;
}

/** The same changes without the sets of acts that are still to be announced: no email may name them. */
export function withoutSecrets(changes: PublishChanges, entries: readonly LineupEntry[]): PublishChanges {
  const secret = entries.filter(({ announceAt }) => isToCome(announceAt)).map(({ name }) => name);
  const isKnown = ({ title }: { title: string }) => !secret.some((name) => title.includes(name));
  return {
    ...changes,
    setsMoved: changes.setsMoved.filter(isKnown),
    setsAdded: changes.setsAdded.filter(isKnown),
    setsRemoved: changes.setsRemoved.filter(isKnown),
  };
}

/** What ticket holders are told of new set times, to be changed before it is sent. */
export function buildLineupChangeEmail(
  { setsMoved, setsAdded, setsRemoved }: Pick<PublishChanges, "setsMoved" | "setsAdded" | "setsRemoved">,
  t: TFunction,
  locale: string,
  noSetTime: string,
): { subject: string; body: string } {
  const timeOf = (set: LineupSet) => writeSetTime(set, locale, noSetTime);
  const lines = [
    ...setsMoved.map(({ title, from, to }) => t("moved", { title, from: timeOf(from), to: timeOf(to) })),
    ...setsAdded.map((set) => t("added", { title: set.title, when: timeOf(set) })),
    // An act may still play another set.
    ...setsRemoved.map((set) => t(set.startsAt ? "removedSet" : "removed", { title: set.title, when: timeOf(set) })),
  ];
  const items = lines.map((line) => `<li>${escapeHtml(line)}</li>`).join("");
  const [intro, outro] = [t("intro"), t("outro")].map((text) => `<p>${escapeHtml(text)}</p>`);
  return { subject: t("subject"), body: `${intro}<ul>${items}</ul>${outro}` };
}
