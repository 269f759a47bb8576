import { Refusal } from "../answers.ts";
import { hasInduction, inductions } from "../artists/requests/inductions.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import type { PersonRef } from "./person-ref.ts";

/** Who has had the event's safety induction, by "event/kind/person". */
const done = table<{ id: string; at: Date; by: string }>();

/** How somebody's last test on it went, by the same id. */
const tests = table<{ id: string; passed: boolean; score: number }>();

const idOf = (eventId: string, { person_kind, person_id }: PersonRef) => `${eventId}/${person_kind}/${person_id}`;

/** Volunteers need the induction before their first shift, where the event has one. */
export const lacksInduction = (world: World, eventId: string, person: PersonRef): boolean =>
  person.person_kind === "volunteer" && hasInduction(world, eventId) && !done(world).find(idOf(eventId, person));

export const recordInduction = (world: World, eventId: string, person: PersonRef, by: string): void =>
  void done(world).add({ id: idOf(eventId, person), at: world.now(), by });

export const inductionDoneAt = (world: World, eventId: string, person: PersonRef): Date | undefined =>
  done(world).find(idOf(eventId, person))?.at;

const inductionAt = (world: World, eventId: string) =>
  hasInduction(world, eventId) ? inductions(world).all((row) => row.eventId === eventId)[0] : undefined;

/** What somebody sees of the event's induction: the questions without their right answers. */
export function ownInductionOf(world: World, eventId: string, person: PersonRef) {
  const induction = inductionAt(world, eventId);
  if (!induction) return null;
  const { briefing, url, questions, pass_mark } = induction;
  const isDone = !!inductionDoneAt(world, eventId, person);
  const last = tests(world).find(idOf(eventId, person));
  return {
    title: "",
    briefing,
    url,
    done: isDone,
    allowed_actions: isDone ? [] : [questions.length ? "take_test" : "confirm_read"],
    test: questions.length
      ? { questions: questions.map(({ question, choices }) => ({ question, choices })), pass_mark }
      : null,
    last_test: last ? { passed: last.passed, score: last.score } : null,
  };
}

/** Somebody says that they have read it. Where there is a test, that has to show it. */
export function confirmInduction(world: World, eventId: string, person: PersonRef, name: string): void {
  if (inductionDoneAt(world, eventId, person)) return;
  if (inductionAt(world, eventId)?.questions.length)
    throw new Refusal(409, "Answer the questions about the induction first", { code: "test_needed" });
  recordInduction(world, eventId, person, name);
}

/** `answers` holds the place of the chosen answer for each question. */
export function takeInductionTest(world: World, eventId: string, person: PersonRef, name: string, answers: number[]) {
  const { questions = [], pass_mark = 0 } = inductionAt(world, eventId) ?? {};
  if (!questions.length) throw new Refusal(409, "There is no test any more", { code: "no_test" });
  const score = questions.filter(({ correct }, place) => answers[place] === correct).length;
  const passed = score >= pass_mark;
  const id = idOf(eventId, person);
  const result = { id, passed, score };
  Object.assign(tests(world).find(id) ?? tests(world).add(result), result);
  if (passed && !inductionDoneAt(world, eventId, person)) recordInduction(world, eventId, person, name);
  return { passed, score, pass_mark };
}
