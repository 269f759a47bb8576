import { findAccount } from "../../auth/accounts.ts";
import { newToken } from "../../auth/one-time.ts";
import { HOUR, SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { chanceOf } from "../../sales/chance.ts";
import { customers, madeUpCustomer } from "../../sales/customers.ts";
import type { CustomerRow, Person } from "../../sales/records.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { roleOn } from "../../teams.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import type { Tenant } from "../commission/settings.ts";

export const STATUSES = ["applied", "needs_info", "approved", "declined"] as const;
export type Status = (typeof STATUSES)[number];
export type Decision = "approve" | "decline" | "request_info";

export const OFFERED: Record<Status, Decision[]> = {
  applied: ["approve", "decline", "request_info"],
  needs_info: ["approve", "decline"],
  approved: [],
  declined: ["approve"],
};

interface Step {
  at: number;
  actor_kind: "applicant" | "user";
  actor_name: string;
  from_status: Status | null;
  to_status: Status;
  message?: string;
  team_note?: string;
}

export interface ApplicationRow {
  id: string;
  eventId: string;
  customerId: string;
  /** Opens the application on the apply page. */
  token: string;
  status: Status;
  version: number;
  /** By the names of the apply page's inputs. */
  answers: Record<string, string | undefined>;
  customAnswers: { key: string; label: string; answer: string | boolean | null }[];
  screening: { status: string; suggestion?: string; summary?: string; reasons?: string[] };
  request?: {
    message: string;
    questions: { key: string; label?: string }[];
    by: string;
    at: number;
    answeredAt?: number;
  };
  approval?: { scope: "event" | "brand"; undoUntil: number; undo?: () => void };
  history: Step[];
}

export function moveTo(row: ApplicationRow, step: Omit<Step, "from_status">): void {
  row.history.push({ ...step, from_status: row.history.length ? row.status : null });
  row.status = step.to_status;
  row.version += 1;
}

export const newApplication = (eventId: string, customerId: string): Omit<ApplicationRow, "id"> => ({
  eventId,
  customerId,
  token: newToken(),
  status: "applied",
  version: 0,
  answers: {},
  customAnswers: [],
  screening: { status: "none" },
  history: [],
});

function screeningOf({ audience_size, experience, promotion_plan = "" }: ApplicationRow["answers"]) {
  const signs: [isGood: boolean, good: string, bad: string][] = [
    [Number(audience_size) >= 1000, "They have a good following.", "They name few followers."],
    [!!experience, "They have promoted events before.", "They name no earlier events."],
    [promotion_plan.length >= 40, "They have a clear plan.", "They say little about how they would promote."],
  ];
  const score = signs.filter(([isGood]) => isGood).length;
  const [suggestion, summary] =
    score === 3
      ? ["approve", "A promising applicant."]
      : score
        ? ["review", "Could be a fit, but some answers are thin."]
        : ["decline", "Little suggests that they would sell tickets."];
  return { status: "ready", suggestion, summary, reasons: signs.map(([isGood, good, bad]) => (isGood ? good : bad)) };
}

export function queueScreening(world: World, row: ApplicationRow): void {
  row.screening = { status: "queued" };
  world.clock.after(5 * SECOND, () => void (row.screening = screeningOf(row.answers)));
}

const PLANS = [
  "Stories twice a week, and a group chat of about 200 people who come out with us.",
  "I run the music society's newsletter and would hand out flyers on campus.",
  "Tell my friends.",
];

function madeUpApplication(world: World, number: number, eventId: string, customerId?: string): ApplicationRow {
  const chance = chanceOf(number * 31);
  const customer =
    customers(world).find(customerId ?? madeUpCustomer(number).id) ?? customers(world).add(madeUpCustomer(number));
  const handle = customer.email.split("@")[0]!;
  const row: ApplicationRow = { id: String(number), ...newApplication(eventId, customer.id) };
  row.answers = {
    social_profiles: `https://instagram.example/${handle}${chance.is(0.5) ? `\nhttps://tiktok.example/@${handle}` : ""}`,
    audience_size: String(chance.is(0.7) ? chance.between(10, 240) * 100 : chance.between(80, 900)),
    city: customer.place?.city,
    country: customer.place?.country,
    phone: customer.phone,
    experience: chance.is(0.65) ? "Two seasons of student nights, and a summer festival." : undefined,
    promotion_plan: chance.oneOf(PLANS),
    expected_sales: String(chance.between(1, 16) * 5),
  };
  row.screening = screeningOf(row.answers);
  const at = world.startedAt.getTime() - chance.between(30, 300) * HOUR;
  moveTo(row, { at, actor_kind: "applicant", actor_name: nameOf(customer), to_status: "applied" });
  return row;
}

export const applications = table<ApplicationRow>((world) => {
  const at = world.startedAt.getTime() - 20 * HOUR;
  const by = nameOf(USERS.owner);
  const made = (number: number, customerId?: string) => madeUpApplication(world, number, "101", customerId);
  function decided(row: ApplicationRow, to_status: Status, more: Partial<ApplicationRow> = {}) {
    moveTo(row, { at, actor_kind: "user", actor_name: by, to_status, message: more.request?.message });
    return Object.assign(row, more);
  }
  const request = { message: "Which nights could you cover?", questions: [{ key: "experience" }], by, at };
  const answered = decided(made(112), "needs_info", { request: { ...request, answeredAt: at + HOUR } });
  moveTo(answered, { ...answered.history[0]!, at: at + HOUR });
  return [
    ...[101, 102, 103, 104, 105, 106].map((number) => made(number)),
    ...[107, 108].map((number) => madeUpApplication(world, number, "102")),
    { ...made(109), screening: { status: "failed" } },
    decided(made(111), "needs_info", { request }),
    answered,
    decided(made(113), "declined"),
    decided(made(114, USERS.promoter.id), "approved", { approval: { scope: "brand", undoUntil: at } }),
    decided(made(115), "approved", { approval: { scope: "event", undoUntil: at } }),
  ];
});

/** For a test or the benchmark: this many more applications that wait. */
export function addManyApplications(world: World, eventId: string, count: number): void {
  for (let place = 0; place < count; place++)
    applications(world).add(madeUpApplication(world, 200_000 + place, eventId));
}

/** The customer with this address. A promoter has one id as a user and as a customer. */
export function applicantFor(world: World, person: Person): CustomerRow {
  const email = person.email.trim().toLowerCase();
  const account = findAccount(world, email);
  const all = customers(world).all();
  const known = all.find((one) => (account ? one.id === account.id : one.email === email && !world.users.find(one.id)));
  return (
    known ??
    customers(world).add({ ...person, email, id: account?.id ?? String(900_000 + all.length), userId: account?.id })
  );
}

export const applicantOf = (world: World, row: ApplicationRow) => customers(world).find(row.customerId)!;

export function teamRoleOf(world: World, row: ApplicationRow) {
  const { userId } = applicantOf(world, row);
  return userId ? roleOn(world, userId, "event", row.eventId) : undefined;
}

export const belongsTo = (world: World, row: ApplicationRow, { scope, id }: Tenant): boolean =>
  id === (scope === "event" ? row.eventId : world.events.find(row.eventId)?.ownerId);

export const appliedAtOf = (row: ApplicationRow): number => row.history[0]!.at;
export const isUpdated = (row: ApplicationRow): boolean => row.status === "applied" && !!row.request?.answeredAt;

const toFigure = (text: string | undefined) => (text ? Number(text) : null);

const linksOf = (lines = "") =>
  (lines.match(/\S+/g) ?? []).map((label) => ({
    network: /instagram|tiktok|facebook|youtube|(?<=\/\/)x(?=\.)/.exec(label)?.[0] ?? "other",
    url: label.includes(":") ? label : undefined,
    label: label.replace(/^https?:\/\//, ""),
  }));

export function toApplication(world: World, row: ApplicationRow) {
  const { answers, request, status } = row;
  const applicant = applicantOf(world, row);
  const role = teamRoleOf(world, row);
  const decision = status === "approved" || status === "declined" ? row.history.at(-1) : undefined;
  return {
    id: Number(row.id),
    event_id: row.eventId,
    event_name: world.events.find(row.eventId)?.displayName,
    status,
    version: row.version,
    decisions: OFFERED[status],
    applicant: { customer_id: applicant.id, name: nameOf(applicant), email: applicant.email },
    city: answers.city,
    country: answers.country,
    audience_size: toFigure(answers.audience_size),
    expected_sales: toFigure(answers.expected_sales),
    social_profiles: linksOf(answers.social_profiles),
    screening: row.screening,
    approved_scope: row.approval?.scope,
    current_team_role: role,
    applied_at: toIsoOrNull(appliedAtOf(row)),
    decided_at: toIsoOrNull(decision?.at),
    decided_by: decision?.actor_name,
    info_request: request && {
      message: request.message,
      questions: request.questions,
      requested_by: { name: request.by },
      requested_at: toIsoOrNull(request.at),
      answered_at: toIsoOrNull(request.answeredAt),
    },
    updated_after_request: isUpdated(row),
    removed_from_team: status === "approved" && !role,
  };
}

export const toApplicationDetail = (world: World, row: ApplicationRow) => ({
  ...toApplication(world, row),
  answers: row.answers,
  custom_answers: row.customAnswers,
  history: row.history.map(({ at, ...step }) => ({ ...step, created_at: toIsoOrNull(at) })),
});
