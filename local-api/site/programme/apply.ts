/*
 * Turns the answers of a form into the fields of an application, and gives an application a
 * reading that arrives later. The first part writes nothing and leaves storing to its caller. The
 * second returns a pending state at once and amends the row when the world's clock has moved on by
 * three seconds. They meet in the abstract, which one fills in and the other scores.
 */
import { SECOND } from "../../clock.ts";
import type { RoutedAnswers } from "../../events/forms/routing.ts";
import { amend } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { APPLICATION, applicationFields, type ApplicationRow } from "../applications.ts";

const FORMATS = ["talk", "workshop", "panel", "lightning_talk"];
const PRAISED = /\b(first|new|danc|measur|town|harp|lantern|quiet)\w*/gi;

/** Orin takes a moment, and finds nothing in an application without words. */
export function read(world: World, row: ApplicationRow): Pick<ApplicationRow, "orin"> {
  world.clock.after(3 * SECOND, () => {
    // Lower-casing before the Set makes "Quiet" and "quiet" count once: "Quiet harp, quiet town"
    // finds three words and scores min(5, 2 + 3) = 5. Without a match the Set is empty, and the
    // score is 2.
    const found = [...new Set(row.abstract.match(PRAISED)?.map((word) => word.toLowerCase()))];
    const minutes = row.requested_duration_minutes;
    const reading = {
      status: "ready",
      score: Math.min(5, 2 + found.length),
      summary: row.abstract.split(/(?<=[.!?])\s/)[0] ?? "",
      reasons: [
        found.length
          ? `Little else in your programme speaks of this: ${found.join(", ")}`
          : "It says little that is new",
        minutes ? `It fits a slot of ${minutes} minutes` : "It doesn't say how long it takes",
      ],
    };
    const orin = row.abstract ? reading : { status: "failed", score: null, summary: "", reasons: [] };
    amend<ApplicationRow>(world, APPLICATION, row, { orin });
  });
  return { orin: { status: "pending", score: null, summary: "", reasons: [] } };
}

export const ACT_QUESTIONS = {
  genre: "Genre",
  home_town: "Where the act is based",
  members: "People in the act",
  availability: "When they can play",
  fee: "Fee asked",
};

/** What somebody has sent through one of the event's forms, by the details that the form asks for. */
export function applicationIn(as: "act" | "talk", { details, choiceOf, othersThan }: RoutedAnswers) {
  const { format, duration, links = "", genre, home_town, availability, fee_ask, fee_currency, members } = details;
  const isAct = as === "act";
  // The names must be those of ACT_QUESTIONS, which sets the wording and the order. A fee of "300"
  // with "EUR" becomes "300 EUR"; with neither it is empty, and the question is left out.
  const asked = { genre, home_town, members, availability, fee: [fee_ask, fee_currency].filter(Boolean).join(" ") };
  // The defaults are cloned so that applications don't share nested values. A duration of "45"
  // becomes 45, while a missing one, a zero or plain words become null.
  return {
    ...structuredClone(applicationFields),
    kind: isAct ? "act" : (choiceOf("format", FORMATS) ?? format ?? "talk"),
    title: (isAct ? details.act_name : details.title) ?? "",
    abstract: (isAct ? details.pitch : details.abstract) ?? "",
    speaker_name: details.speaker_name ?? details.contact_name ?? "",
    speaker_email: details.email ?? null,
    speaker_phone: details.phone ?? null,
    speaker_headline: details.speaker_headline ?? null,
    speaker_company: details.speaker_company ?? null,
    speaker_bio: details.speaker_bio ?? null,
    speaker_links: Object.fromEntries(
      links.split(/\s+/).flatMap((link, at) => (link ? [[`link ${at + 1}`, link]] : [])),
    ),
    co_speakers: details.co_speakers?.split(/,\s*/) ?? [],
    requested_duration_minutes: Number(duration) || null,
    level: details.level ?? null,
    track: details.track ?? null,
    answers: [
      ...Object.entries(ACT_QUESTIONS).flatMap(([name, question]) => {
        const answer = asked[name as keyof typeof asked];
        return answer ? [{ question, answer }] : [];
      }),
      ...othersThan(details),
    ],
  };
}
