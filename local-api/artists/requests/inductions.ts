/*
 * Keeps one briefing with an optional test for each event, and drafts such a test from the
 * briefing's own sentences. Reading an event that has none gives an empty record of version 0, and
 * saving with that version creates the row; later saves must name the version they started from. A
 * draft is only sent back, and is stored once it comes in with a save.
 */
import type { Api } from "../../api.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import { eventFor, userFor } from "../../rights.ts";
import { showRecord } from "../../workspace/changes.ts";
import { amend, enter, noText, workspaceTable } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";

interface Question {
  question: string;
  choices: string[];
  /** The place of the right answer. */
  correct: number;
}

/** What everybody reads, and may be tested on, before their first shift. */
const inductionFields = {
  briefing: "",
  url: noText,
  pass_mark: 0,
  questions: [] as Question[],
};

export const inductions = workspaceTable(inductionFields, () => [
  {
    id: "1",
    eventId: "101",
    briefing: "Walk, don't run, on the loading dock. The first-aid room is behind the Quay Room bar.",
    pass_mark: 1,
    questions: [
      { question: "Where is the first-aid room?", choices: ["Behind the Quay Room bar", "In the yard"], correct: 0 },
    ],
  },
]);

/** An emptied one asks nothing of anybody. */
export const hasInduction = (world: World, eventId: string): boolean =>
  inductions(world).all((row) => row.eventId === eventId && !!(row.briefing || row.url)).length > 0;

/** A question on each of the first sentences; the others' ends are the wrong answers. */
function draftTest(briefing: string): Question[] {
  // Splits after a full stop, exclamation or question mark, and drops sentences of three words or
  // fewer, which are too short to halve.
  const sentences = briefing.split(/(?<=[.!?])\s+/).filter((text) => text.split(" ").length > 3);
  const halves = sentences.slice(0, 5).map((sentence) => {
    const words = sentence.replace(/[.!?]$/, "").split(" ");
    // The first half gets the odd word: "The first-aid room is behind the bar." has 7, so the
    // question is "The first-aid room is …" and the answer "behind the bar".
    const middle = Math.ceil(words.length / 2);
    return { start: words.slice(0, middle).join(" "), end: words.slice(middle).join(" ") };
  });
  return halves.map(({ start, end }, index) => {
    // Sentences with the same end are left out, or the right answer would also stand among the
    // wrong ones.
    const others = halves.filter((half) => half.end !== end).map((half) => half.end);
    const wrong = [...others, "It doesn't matter"].slice(0, 2);
    // Moves the right answer along: with two wrong ones it is at place 0, 1, 2, then 0 again. A
    // single sentence has one wrong answer and its right one at 0.
    const correct = index % (wrong.length + 1);
    return { question: `${start} …`, choices: wrong.toSpliced(correct, 0, end), correct };
  });
}

export function addInductionRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/induction";
  const KIND = "induction";
  const rowOf = (eventId: string) => inductions(world).all((row) => row.eventId === eventId)[0];

  app.get(path, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const row = rowOf(eventId) ?? { ...inductionFields, id: "0", eventId, version: 0, created_at: "", updated_at: "" };
    return c.json({ data: showRecord(world, userFor(c, "signedIn"), row) });
  });

  app.put(path, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { expected_version: expected = 0, ...sent } = await readAttributes<
      Partial<typeof inductionFields> & { expected_version?: number }
    >(c);
    const row = rowOf(eventId);
    if ((row?.version ?? 0) !== expected)
      throw new Refusal(409, "Somebody else has changed this", { data: row && showRecord(world, user, row) });
    // Only the names in inductionFields are taken over, so an id or eventId in the body can't
    // reach the row.
    const values = Object.fromEntries(
      Object.keys(inductionFields).map((name) => [name, sent[name as keyof typeof sent]]),
    );
    const next = { ...inductionFields, ...values };
    // With two choices, a right answer of 2 or -1 points at nothing and is refused.
    if (next.questions.some(({ choices, correct }) => choices[correct] === undefined))
      throw new Refusal(422, "Choose the right answer of each question", { code: "no_right_answer" });
    const saved = row ?? enter(world, KIND, inductions, { ...next, eventId }, user);
    if (row) amend(world, KIND, row, next, user);
    return c.json({ data: showRecord(world, user, saved) });
  });

  app.post(`${path}/draft-test`, async (c) => {
    eventFor(c, "event.edit");
    const { briefing = "" } = await readAttributes<{ briefing?: string }>(c);
    const questions = draftTest(briefing);
    if (!questions.length) throw new Refusal(422, "Write the briefing first", { code: "no_briefing" });
    // Four fifths, rounded up: 4 of 5, but all 3 of 3.
    return c.json({ data: { questions, pass_mark: Math.ceil(questions.length * 0.8) } });
  });
}
