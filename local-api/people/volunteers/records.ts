// The volunteer programme beside the volunteers themselves: the form to apply, what people wrote in it, and their wishes.
import { newToken } from "../../auth/one-time.ts";
import { nameOf } from "../../names.ts";
import { seededDay } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import { noNumber, noText, workspaceTable } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import type { PersonRef } from "../person-ref.ts";

interface Question {
  key: string;
  label: string;
  /** "text", "choice" or "multi_choice". */
  kind: string;
  options: string[];
  private: boolean;
  required: boolean;
}

export interface RewardRule {
  key: string;
  label: string;
  shifts_needed: number;
}

export const programmeFields = {
  /** "draft", "open" or "closed". */
  state: "draft",
  closes_at: noText,
  roles: ["Steward", "Ticket scanner"],
  questions: [] as Question[],
  rewards: [] as RewardRule[],
};

const FREE_TICKET = { key: "free-ticket", label: "Free ticket", shifts_needed: 3 };

const programmes = workspaceTable({ ...programmeFields, form_key: "" }, () => [
  {
    id: "101",
    eventId: "101",
    state: "open",
    form_key: "demo",
    roles: ["Steward", "Ticket scanner", "Cloakroom"],
    questions: [
      {
        key: "dbs",
        label: "Any health conditions we should know of?",
        kind: "text",
        options: [],
        private: true,
        required: false,
      },
      {
        key: "lift",
        label: "Can you lift 15 kg?",
        kind: "choice",
        options: ["Yes", "No"],
        private: false,
        required: true,
      },
    ],
    rewards: [FREE_TICKET],
  },
  { id: "108", eventId: "108", state: "closed", form_key: "last-summer", rewards: [FREE_TICKET] },
]);

/** One for each event. */
export function programmeOf(world: World, eventId: string) {
  const at = toIso(world.now());
  const fresh = { id: eventId, eventId, form_key: newToken(), version: 1, created_at: at, updated_at: at };
  return programmes(world).find(eventId) ?? programmes(world).add({ ...structuredClone(programmeFields), ...fresh });
}

export const programmeWithForm = (world: World, formKey: string) =>
  programmes(world).all(({ form_key }) => form_key === formKey)[0];

interface Reading {
  /** "reading", "done" or "failed". */
  status: string;
  /** "strong", "possible" or "unlikely". */
  fit: string | null;
  role: string | null;
  summary: string | null;
}

interface HistoryEntry {
  /** A status, or "details_removed". */
  to: string;
  at: string;
  /** "user", "volunteer", "orin" or "system". */
  by_kind: string;
  by_name: string | null;
}

const applicationFields = {
  days: [] as string[],
  roles: [] as string[],
  experience: "",
  how_heard: "",
  /** By the questions' keys. */
  answers: {} as Record<string, string | string[]>,
  /** Those to a form that isn't the programme's own. */
  moreAnswers: [] as { question: string; answer: string }[],
  age_confirmed: false,
  consent_at: noText,
  guardian: null as { name: string; phone: string; consent_at: string | null } | null,
  from_invite: false,
  reading: null as Reading | null,
  history: [] as HistoryEntry[],
  redacted: false,
};
type ApplicationRow = typeof applicationFields & { id: string };

const WORDS = [
  "Stewarded two festivals and know the radio.",
  "First time, and happy to learn.",
  "I scan tickets at our local theatre every month.",
  "Looked after the cloakroom at a student ball.",
];

/** What people wrote when they applied, under their own id. Who was added by the team wrote nothing. */
const applications = table<ApplicationRow>((world) => {
  const at = toIso(world.startedAt);
  const days = [-2, -1, 0].map((day) => toApiDay(seededDay(world, "101", day)));
  return ["6", "7", "8", "21", "22", "23", "24", "25"].map((id, place) => ({
    ...structuredClone(applicationFields),
    id,
    days: days.slice(place % 3),
    roles: [place % 2 ? "Steward" : "Ticket scanner"],
    experience: WORDS[place % WORDS.length]!,
    how_heard: "A friend",
    answers: { lift: "Yes", dbs: place === 1 ? "Asthma" : "" },
    age_confirmed: true,
    consent_at: at,
    history: [{ to: "applied", at, by_kind: "volunteer", by_name: null }],
  }));
});

export const findApplication = (world: World, id: string) => applications(world).find(id);
/** Those on which a volunteer could help when they applied. */
export const daysApplied = (world: World, { person_kind, person_id }: PersonRef): string[] =>
  (person_kind === "volunteer" && findApplication(world, String(person_id))?.days) || [];
/** As they said when they applied, with a parent's consent. */
export const isUnder18 = (world: World, { person_kind, person_id }: PersonRef): boolean =>
  person_kind === "volunteer" && !!findApplication(world, String(person_id))?.guardian;
export const applicationOf = (world: World, id: string): ApplicationRow =>
  applications(world).find(id) ?? applications(world).add({ ...structuredClone(applicationFields), id });

/** Writes a change of status down, with who made it. */
export function note(world: World, id: string, to: string, user?: UserRow, by_kind = user ? "user" : "system"): void {
  const entry: HistoryEntry = { to, at: toIso(world.now()), by_kind, by_name: user ? nameOf(user) : null };
  applicationOf(world, id).history.push(entry);
}

/** A volunteer's wish to change a shift. */
export const shiftRequests = workspaceTable(
  {
    volunteer_id: 0,
    assignment_id: 0,
    /** "drop" or "swap". */
    kind: "drop",
    swap_shift_id: noNumber,
    /** When the other shift was, as they asked for it. */
    wished: null as { starts_at: string; ends_at: string } | null,
    /** "pending", "approved", "declined" or "withdrawn". */
    status: "pending",
    note: noText,
  },
  () => [
    {
      id: "1",
      eventId: "101",
      volunteer_id: 1,
      assignment_id: 4,
      kind: "swap",
      swap_shift_id: 5,
      note: "I'd like to be indoors",
    },
    { id: "2", eventId: "101", volunteer_id: 3, assignment_id: 6, note: "My train leaves at ten" },
  ],
);

/** Who got which reward. */
export const rewardsGiven = table<{ id: string; at: string }>();

/** The links by which earlier volunteers apply again; each by its token. */
export const invitations = table<{ id: string; eventId: string; volunteerId: string }>();
