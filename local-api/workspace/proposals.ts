import { Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { artists } from "../artists/artists.ts";
import { SILENT_HOST } from "../outside/messages.ts";
import { may } from "../rights.ts";
import { table, type Table } from "../table.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { addCollection, enter, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";
import { sendEventEmail } from "./email-look.ts";
import { isSwitchedOff } from "./orin-settings.ts";
import { seedProposals } from "./proposal-seed.ts";
import { taskFields, tasks } from "./tasks.ts";
import type { SectionKey } from "../../src/workspace/sections.ts";

interface Evidence {
  label: string;
  /** "talent_booking", "stage" and so on, where it is a record of the event. */
  entity_kind?: string;
  entity_id?: number;
}

export const proposalFields = {
  /** What it is about. People can stop a kind. */
  kind: "",
  title: "",
  summary: noText,
  impact: "medium" as "high" | "medium" | "low",
  /** What approving does. */
  action: "",
  payload: {} as Record<string, unknown>,
  evidence: [] as Evidence[],
  /** On whose tile it stands. */
  section: null as SectionKey | null,
  /** Only those who see the event's finances are told what it says. */
  is_financial: false,
  /** "proposed", "failed", "approved" or "rejected". */
  status: "proposed",
  due_at: noText,
  error_message: noText,
  error_code: noText,
  snoozed_until: noText,
};

interface Reason {
  /** Whether there is still cause for it. What was settled otherwise isn't asked for any more. */
  stillHolds?: () => boolean;
  /** What is settled once it is carried out. */
  settle?: (user: UserRow) => void;
}

export type ProposalRow = WorkspaceRow & typeof proposalFields & Reason;

export const proposals: Table<ProposalRow> = workspaceTable(proposalFields, seedProposals);

/** Whether the team leaves such work to the assistant. */
const isLeftToOrin = (world: World, { eventId, kind, action }: Pick<ProposalRow, "eventId" | "kind" | "action">) =>
  !isSwitchedOff(world, eventId, action) &&
  !(kind === "late_task" && isSwitchedOff(world, eventId, "chase_late_tasks"));

/** Whether there is still cause for it, too. */
const isWanted = (world: World, row: ProposalRow): boolean =>
  (row.stillHolds?.() ?? true) &&
  // Nobody is written to about an act that doesn't come.
  row.evidence.every(
    ({ entity_kind, entity_id }) => entity_kind !== "talent_booking" || !!artists(world).find(entity_id),
  ) &&
  isLeftToOrin(world, row);

export const openProposals = (world: World, eventId: string): ProposalRow[] => {
  const now = toIso(world.now());
  const rank = { high: 0, medium: 1, low: 2 };
  return proposals(world)
    .all(
      (row) =>
        row.eventId === eventId &&
        // One that could not be carried out says why, until somebody takes it off.
        (row.status === "failed" || (row.status === "proposed" && isWanted(world, row))) &&
        (!row.snoozed_until || row.snoozed_until <= now),
    )
    .toSorted((one, other) => rank[one.impact] - rank[other.impact]);
};

/** The kinds that a team has had enough of, each as "101/kind". */
const stoppedKinds = table<{ id: string }>();

/** Puts a proposal before those who run the event, unless they have stopped its kind or switched off what it would do. */
export function proposeToTeam(
  world: World,
  eventId: string,
  proposal: Partial<typeof proposalFields> & Pick<typeof proposalFields, "kind" | "title" | "action"> & Reason,
): ProposalRow | undefined {
  if (stoppedKinds(world).find(`${eventId}/${proposal.kind}`) || !isLeftToOrin(world, { ...proposal, eventId }))
    return undefined;
  return enter(world, "proposal", proposals, { ...structuredClone(proposalFields), ...proposal, eventId });
}

/** Carries an approved proposal out. It gives the code of what kept it from doing so, such as "plan_changed_since". */
type CarryOut = (
  world: World,
  proposal: ProposalRow,
  asked: { user: UserRow; sent: Record<string, unknown> },
) => string | void;

const actions = new Map<string, CarryOut>();

/** Says what approving does for an action of one's own. */
export function onApproval(action: string, carryOut: CarryOut): void {
  actions.set(action, carryOut);
}

onApproval("send_email", (world, { eventId, payload, error_code }, { sent }) => {
  const {
    to = [],
    cc = [],
    subject,
    body_text: text,
  } = payload as Record<"to" | "cc", string[]> & Record<string, string>;
  refuseFields({ to: !to.length && "Required", subject: !subject?.trim() && "Required" });
  if (error_code === "send_uncertain" && !sent.confirm_resend) return error_code;
  for (const address of [...to, ...cc]) sendEventEmail(world, eventId, { to: address, subject: subject!, text });
  return to.some((address) => address.endsWith(SILENT_HOST)) && !sent.confirm_resend ? "send_uncertain" : undefined;
});

onApproval("create_tasks", (world, { eventId, payload }, { user }) => {
  const proposed = payload.tasks as Partial<typeof taskFields>[];
  for (const task of proposed)
    enter(world, "task", tasks, { ...structuredClone(taskFields), ...task, eventId, created_by_kind: "orin" }, user);
});

export function addProposalRoutes(api: Api): void {
  const { world } = api;
  const { addAction } = addCollection(api, {
    path: "today/proposals",
    kind: "proposal",
    table: proposals,
    only: ["list", "read"],
    arrange: ([first]) => (first ? openProposals(world, first.eventId) : []),
    also: (_, { eventId, is_financial }, user) =>
      is_financial && !may(world, user, "event.finances", eventId)
        ? { redacted: true, payload: {}, evidence: [] }
        : { redacted: false },
  });

  const isOpen = ({ status }: ProposalRow) => {
    if (status !== "proposed" && status !== "failed")
      throw new Refusal(409, "This was already decided", { code: "already_decided" });
  };
  addAction("approve", (row, { sent, user }) => {
    isOpen(row);
    const payload = { ...row.payload, ...(sent.payload as object) };
    const carryOut = () => actions.get(row.action)?.(world, { ...row, payload }, { user, sent }) ?? null;
    const problem = isWanted(world, row) ? carryOut() : "plan_changed_since";
    if (!problem) row.settle?.(user);
    return { payload, status: problem ? "failed" : "approved", error_code: problem };
  });
  addAction("reject", (row, { sent }) => {
    isOpen(row);
    // What colleagues suggest always arrives.
    if (sent.stop_kind && row.kind !== "volunteer_decision")
      stoppedKinds(world).add({ id: `${row.eventId}/${row.kind}` });
    return { status: "rejected" };
  });
  addAction("snooze", (row, { sent }) => {
    isOpen(row);
    refuseFields({ until: !(Date.parse(String(sent.until)) > +world.now()) && "Must be later than now" });
    return { snoozed_until: toIso(Date.parse(String(sent.until))) };
  });
}
