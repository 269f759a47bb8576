import texts from "../../../locales/en-GB/eventFeedback.json";
import { momentInZone } from "../../../src/kernel/format/zoned-time.ts";
import { movesWithEvent } from "../../artists/programme.ts";
import { newToken } from "../../auth/one-time.ts";
import { DAY } from "../../clock.ts";
import { startOf } from "../../events/event-rules.ts";
import { sendMessage } from "../../outside/messages.ts";
import type { Person } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import { toApiTime, toIso } from "../../times.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import { whenChanged } from "../changes.ts";
import { amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../collection.ts";
import { seedSurveys } from "./seed.ts";
import { rateableOf, recipientsOf, usualSendTime, type Audience, type Question } from "./standard-survey.ts";

export const surveyFields = {
  audience: "attended" as Audience,
  /** "draft", "scheduled", "open" or "closed". */
  status: "draft",
  /** On the event's clock, "2027-01-06 10:00". */
  send_at_local: noText,
  timezone: noText,
  title: noText,
  intro: noText,
  questions: [] as Question[],
  open_days: noNumber,
  closes_at: noText,
  /** Null until it has gone out. */
  sent: noNumber,
  /** When the assistant last read the comments, and whether it is at it. */
  read_at: noText,
  is_reading: false,
  /** What it then proposed for the next edition. */
  proposal_id: noText,
};
export type SurveyRow = WorkspaceRow & typeof surveyFields;

export const surveys = workspaceTable(surveyFields, seedSurveys);

export const sentOf = (world: World, { sent, status, eventId, audience }: SurveyRow): number =>
  sent ?? (["open", "closed"].includes(status) ? recipientsOf(world, eventId, audience).length : 0);

/** The way to one person's answers, which is their own. */
interface Invitation extends Pick<Person, "firstName" | "email"> {
  id: string;
  surveyId: string;
}
export const invitations = table<Invitation>();

/** Closes a survey once its days are over, unless it was closed or prolonged meanwhile. */
export function closeLater(world: World, survey: SurveyRow, days: number): string {
  const closesAt = toIso(+world.now() + days * DAY);
  world.clock.after(days * DAY, () => {
    const current = surveys(world).find(survey.id);
    if (current?.status === "open" && current.closes_at === closesAt)
      amend(world, "feedback_survey", current, { status: "closed" });
  });
  return closesAt;
}

/** Nobody rates a speaker who has dropped out since it was written, or a room by its former name. */
function questionsNow(world: World, { eventId, questions }: SurveyRow): Question[] {
  const current = Object.values(rateableOf(world, eventId)).flat();
  return questions.flatMap((question) => {
    if (!question.standard || question.type !== "rating_each") return question;
    const items = current.filter(({ key }) => question.items.some((item) => item.key === key));
    return items.length ? { ...question, items } : [];
  });
}

function send(world: World, survey: SurveyRow): void {
  const { audience, eventId, title, intro } = survey;
  const people = recipientsOf(world, eventId, audience);
  for (const { email, firstName } of people) {
    const { id } = invitations(world).add({ id: newToken(), surveyId: survey.id, email, firstName });
    sendMessage(world, {
      to: email,
      subject: title || texts.standardTitles[audience],
      text: `Hello ${firstName},\n\n${intro || texts.standardIntros[audience]}`,
      link: { label: "Answer", path: `/_outside/survey/${id}` },
    });
  }
  const closesAt = closeLater(world, survey, survey.open_days ?? 1);
  const questions = questionsNow(world, survey);
  amend(world, "feedback_survey", survey, { status: "open", sent: people.length, closes_at: closesAt, questions });
}

export const momentOf = ({ timezone }: EventRow, local: string): Date =>
  momentInZone(local.slice(0, 16).replace(" ", "T"), timezone || "UTC");

/** It goes out then, unless it was called off or put off meanwhile. Nobody is asked about a show that wasn't played. */
function sendLater(world: World, survey: SurveyRow, event: EventRow): void {
  const { send_at_local: at } = survey;
  world.clock.at(momentOf(event, at!), () => {
    const current = surveys(world).find(survey.id);
    if (current?.status !== "scheduled" || current.send_at_local !== at) return;
    const wasPlayed = !isCancelled(event) && !isDayUnknown(event) && startOf(event) < +world.now();
    if (wasPlayed) send(world, current);
    else amend(world, "feedback_survey", current, { status: "draft", send_at_local: null });
  });
}

whenChanged<SurveyRow>("feedback_survey", (world, { after }) => {
  if (after?.status === "scheduled") sendLater(world, after, world.events.find(after.eventId)!);
});

/** What was to go out at the usual time does so after the event's new end. */
export function followEventEnd(world: World, event: EventRow, before: EventRow, user: UserRow): void {
  if (!before.endDate || !event.endDate || usualSendTime(event) === usualSendTime(before)) return;
  const isUsual = ({ eventId, status, send_at_local }: SurveyRow) =>
    eventId === event.id && status === "scheduled" && send_at_local === usualSendTime(before);
  for (const survey of surveys(world).all(isUsual))
    amend(world, "feedback_survey", survey, { send_at_local: usualSendTime(event, +world.now()) }, user);
}

movesWithEvent(
  "feedback_survey",
  surveys,
  ({ send_at_local }, moved) => ({ send_at_local: moved(send_at_local) }),
  (world, { eventId, status, send_at_local }) =>
    status !== "scheduled" || send_at_local === usualSendTime(world.events.find(eventId)!, +world.now()),
);

export const hasPassed = (world: World, moment: Date): boolean => toApiTime(moment) < toApiTime(world.now());
