/*
 * Supplies the sample survey of event 108 and the answers given to it. Both builders look the
 * event up in the world and take their questions from standardQuestions, so the answers use the
 * same keys as the survey. The answers come from the people whom recipientsOf finds for that
 * event, thinned out by chance, and are tied to the survey by survey_id "1".
 */
import { DAY, HOUR } from "../../clock.ts";
import { chanceOf } from "../../sales/chance.ts";
import { fromApiTime, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import type { Seed } from "../collection.ts";
import type { answerFields } from "./answers.ts";
import { recipientsOf, standardQuestions, usualSendTime } from "./standard-survey.ts";
import type { surveyFields } from "./surveys.ts";

const endOf = (world: World) => fromApiTime(world.events.find("108")!.endDate);

/** The festival that is over asked those who came. */
export const seedSurveys: Seed<typeof surveyFields> = (world) => [
  {
    id: "1",
    eventId: "108",
    audience: "attended",
    status: "closed",
    send_at_local: usualSendTime(world.events.find("108")!),
    open_days: 14,
    closes_at: toIso(endOf(world) + 15 * DAY),
    questions: standardQuestions(world, "108", "attended"),
  },
];

const KEEP = [
  "The atmosphere. Everybody was so friendly.",
  "The Hay Barn at night, what a feeling.",
  "The sound at the Lakeside stage was perfect.",
  "The free water points.",
  "The folk on the Orchard stage.",
  "The last train waiting for us!",
];
const IMPROVE = [
  "The queue for food was an hour on Saturday evening.",
  "We waited for a drink for most of a set. More bars!",
  "More toilets by the Orchard stage.",
  "You couldn't hear the Embers stage over Lakeside.",
  "The bus back to Kendal was full, and the next came an hour later.",
  "There was no shade at all by the main stage.",
  "The toilets on Sunday.",
  "Long queues at the only coffee stand.",
];

export const seedAnswers: Seed<typeof answerFields> = (world) => {
  const chance = chanceOf(108);
  const questions = standardQuestions(world, "108", "attended").filter(({ type }) => type === "rating_each");
  const people = recipientsOf(world, "108", "attended").filter(() => chance.is(0.12));
  return people.map(({ firstName, email }, index) => {
    const mood = chance.mostlyFirst([5, 4, 3, 2]);
    // Keeps the shifted score within 1 to 5: a mood of 5 with one added would be 6 and stays 5.
    const near = (score: number) => Math.min(5, Math.max(1, score + chance.between(-1, 2)));
    const rated = questions.map(({ key, items }) => {
      // Somebody rates only part of a list: of 40 items about 6, of 5 items three or four.
      const seen = items.filter(() => chance.is(items.length > 10 ? 0.15 : 0.7));
      return [key, Object.fromEntries(seen.map((item) => [item.key, near(mood)]))] as const;
    });
    // One draw settles name and email together, so neither is withheld without the other.
    const isKnown = chance.is(0.9);
    // The latest answer comes 13 days and 10 hours after the end, before the survey closes at 15
    // days. A draw of false spreads nothing, so such an answer has no keep or improve key at all.
    return {
      id: String(index + 1),
      eventId: "108",
      survey_id: "1",
      first_name: isKnown ? firstName : null,
      email: isKnown ? email : null,
      edited: chance.is(0.05),
      answered_at: toIso(endOf(world) + 10 * HOUR + chance.between(0, 13 * 24) * HOUR),
      given: {
        overall: mood,
        recommend: Math.min(10, mood * 2 + chance.between(-1, 2)),
        ...Object.fromEntries(rated),
        ...(chance.is(0.3) && { keep: chance.mostlyFirst(KEEP) }),
        ...(chance.is(0.4) && { improve: chance.mostlyFirst(IMPROVE) }),
      },
    };
  });
};
