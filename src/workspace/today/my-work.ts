/*
 * Gathers what the viewer has to look after in the open event, and tells how such an item is named
 * and opened. Tasks and assigned records come from two sources and are brought into one shape, so
 * that a list can show them together. One table, keyed by the kind of a record, serves both the
 * naming and the address, so a new kind needs a single entry there.
 */
import { useQuery } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { hubPath } from "@/artists/hub-ref";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { taskDueState } from "../days";
import { assignmentsQuery } from "../presence";
import { DEFAULT_TAB, sectionAddress, type SectionKey } from "../sections";
import { dueText } from "../task-words";
import { tasks as taskList, type EmTask } from "../tasks";
import { useCollection } from "../useCollection";

/** Something in the workspace that the user looks after. */
export interface YourWorkItem {
  entityKind: string;
  entityId: string;
  label: string;
  /**
   * Null for tasks, which carry their due text in the note instead.
   */
  assignedAt: string | null;
  note: string | null;
}

/**
 * Where the records of a kind are, and what they are called: a text of `eventManagement:records`. The section opens one by
 * the last name, or else by its kind.
 */
const KINDS: Record<string, [section: SectionKey, word: string, openedAs?: string] | undefined> = {
  task: ["tasks", "task"],
  stage: ["stages", "stage"],
  talent_booking: ["artists", "artist"],
  crew: ["crew", "crew"],
  volunteer: ["volunteers", "volunteer"],
  accommodation: ["accommodation", "accommodation"],
  travel_reservation: ["travel", "travelReservation"],
  sponsor: ["sponsors", "sponsor"],
  sales_vendor: ["vendors", "salesVendor"],
  exhibitor: ["exhibitors", "exhibitor"],
  press_accreditation: ["press", "pressAccreditation"],
  accessibility_provision: ["accessibility", "accessibilityProvision"],
  document: ["documents", "document"],
  organisation: ["organisations", "organisation"],
  programming_item: ["schedule", "programmingItem"],
  operations_task: ["autopilot", "operationsTask"],
  compliance_document: ["compliance", "complianceDocument"],
  nda_signature: ["nda_signatures", "ndaSignature"],
  risk: ["risks", "risk"],
  incident: ["incidents", "incident"],
  shift: ["rota", "shift"],
  pass: ["passes", "pass"],
  kit_item: ["kit", "kitItem", "kit"],
  contract: ["contracts", "contract"],
  advance: ["advancing", "advance"],
  found_item: ["lost_property", "foundItem", "found"],
  lost_report: ["lost_property", "lostReport", "lost"],
  hire_line: ["hire_list", "moduleItem", "line"],
  conference_proposal: ["cfp", "application", "application"],
  film: ["cfp", "film"],
  film_submission: ["cfp", "filmSubmission"],
  jury_member: ["cfp", "juryMember"],
  event_day: ["schedule", "eventDay"],
  session: ["schedule", "session"],
  photo_op: ["schedule", "photoOp"],
  autograph_session: ["schedule", "autographSession"],
  tasting_flight: ["schedule", "tastingFlight"],
  vendor_allocation: ["passes", "vendorAllocation"],
  budget_plan_item: ["budget", "budgetItem"],
  approval_rule: ["approvals", "approvalRule"],
  feedback_survey: ["feedback", "survey"],
};

/**
 * A kind that isn't in the table, or whose text is missing, falls back to its own name with
 * spaces: "press_kit" would read "press kit". The texts come from getI18n and not from a hook, so
 * this can be called outside a component.
 */
export const kindLabel = (kind: string): string =>
  getI18n().t(`eventManagement:records.${KINDS[kind]?.[1]}`, { defaultValue: kind.replaceAll("_", " ") });

/**
 * Gives the address that opens an item. A kit_item with the id 5 leads to the section "kit" with {
 * kit: "5" }, while a contract, which has no third entry in the table, is passed under its own
 * kind.
 */
export function workPath(eventId: string, { entityKind: kind, entityId: id }: YourWorkItem): string {
  // Artists and stages have a page of their own, so the sections that the table gives for these
  // two aren't used here, just their words.
  if (kind === "talent_booking") return hubPath(eventId, { kind: "performer", id });
  if (kind === "stage") return hubPath(eventId, { kind, id });
  // An unknown kind yields an empty list, so both defaults apply: the default tab opens, with the
  // id under the kind's own name.
  const [section = DEFAULT_TAB, , openedAs = kind] = KINDS[kind] ?? [];
  return sectionAddress(eventId, section, { [openedAs]: id });
}

const toItem = (task: EmTask): YourWorkItem => ({
  entityKind: "task",
  entityId: task.id,
  label: task.title,
  assignedAt: null,
  note: dueText(taskDueState(task)),
});

/** The user's open tasks, the earliest due first, and then the records that they own. */
export function useYourWork(): YourWorkItem[] {
  const { id: eventId } = useOpenEvent();
  const userId = useFrameNavigation().viewer.user.id;
  const { rows } = useCollection(taskList);
  // Until the assignments have arrived this is an empty list, and the user's tasks show without
  // them.
  const { data: assignments = [] } = useQuery(assignmentsQuery(eventId));
  // A task that comes without a list of assignees counts as nobody's.
  const isMine = ({ done, taskAssignees = [] }: EmTask) =>
    !done && taskAssignees.some(({ customerId }) => customerId === userId);
  const own = assignments.filter(({ assignedToCustomerId }) => assignedToCustomerId === userId);
  // Due dates are compared as text. A task without one sorts as "9999", after those of any
  // four-digit year, so it ends up last. The assigned records follow in the order in which they
  // came, and one without a label goes by the word for its kind.
  return [
    ...rows
      .filter(isMine)
      .toSorted((one, other) => (one.dueDate || "9999").localeCompare(other.dueDate || "9999"))
      .map(toItem),
    ...own.map(({ label, ...record }) => ({ ...record, label: label || kindLabel(record.entityKind) })),
  ];
}
