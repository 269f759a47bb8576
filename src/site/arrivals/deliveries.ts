/*
 * Describes arrival windows and deliveries as the server sends them, rules on what a delivery's
 * status allows, and provides the writes that change them. An answer is parsed, its status is
 * settled by `statusOf`, and the views then ask `gateSteps`, `isOpen` or `canChange` what to
 * offer. Changes to existing records carry the version they started from, so that the server can
 * refuse one made on old data. Both hooks name the event's deliveries path as what to refresh, but
 * a decision on a request goes through the workspace's approvals and not through the delivery
 * endpoints.
 */
import { apiClient } from "@/kernel/api/api-client";
import { conflictCopyOf, failureCode, failureStatus, isVersionConflict } from "@/kernel/api/failures";
import {
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  parse,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { useApprovalDecisions } from "@/workspace/approval-decisions";
import { collection, toServerBody } from "@/workspace/collection";
import { deliveryDetailFields, deliveryTimeFields, type DeliveryDetails } from "../delivery-times";
import { useDeliveryLabels } from "./useDeliveryLabels";

const DeliveryWindow = record({ ...deliveryTimeFields, version: number });
export type DeliveryWindow = Infer<typeof DeliveryWindow>;

/** The times at which vehicles can arrive. */
export const deliveryWindows = collection({
  path: "deliveries/windows",
  kind: "delivery_window",
  isAlwaysLive: true,
  of: DeliveryWindow,
  label: "eventManagement:records.deliveryWindow",
  errors: "eventDeliveries",
  // A window without a label goes by its day, so two of them on one day share a name.
  nameOf: ({ label, day }) => label ?? day,
});

const DeliveryHistoryEntry = record({
  kind: text,
  /** "orin", "system", "contact" or somebody of the event's own team. */
  actorKind: text,
  actorName: optional(text),
  note: optional(text),
  createdAt: text,
});
export type DeliveryHistoryEntry = Infer<typeof DeliveryHistoryEntry>;

/**
 * The booking before its status is settled: it may still be empty or "no_show" here. Other code
 * should use `DeliveryBooking`, where neither occurs.
 */
const SentBooking = record({
  id,
  organisation: record({ name: text }),
  /** What the driver says at the gate. */
  referenceCode: text,
  window: record(deliveryTimeFields),
  status: oneOf("", "requested", "approved", "arrived", "departed", "not_arrived", "no_show", "declined", "cancelled"),
  late: flag,
  /** Than today. */
  otherDay: flag,
  ...deliveryDetailFields,
  approval: optional(
    record({
      approvalId: optional(number),
      version: optional(number),
      step: optional(number),
      status: text,
      canDecide: flag,
      waitingFor: list(text),
    }),
  ),
  arrivedAt: optional(text),
  departedAt: optional(text),
  statusReason: optional(text),
  history: list(DeliveryHistoryEntry),
  version: number,
});

/** Also for a word that only the server knows. */
function statusOf({ status, arrivedAt, departedAt }: Infer<typeof SentBooking>) {
  // Two words for one outcome are folded into one, so the rules below need to test for
  // "not_arrived" only.
  if (status === "no_show") return "not_arrived";
  if (status) return status;
  // With an empty status the times decide, the later step first. Both times give "departed", an
  // arrival alone gives "arrived", and neither gives "approved". Asked the other way round, a
  // vehicle that has left would still count as being on site.
  if (departedAt) return "departed";
  return arrivedAt ? "arrived" : "approved";
}

/**
 * Parsing and settling the status are one field, so that lists and the answers to single actions
 * go through the same `statusOf`.
 */
const DeliveryBooking = field((value) => {
  const booking = parse(SentBooking, value);
  return { ...booking, status: statusOf(booking) };
});
export type DeliveryBooking = Infer<typeof DeliveryBooking>;

/** Deliveries are changed by `useDeliveryActions` only. */
export const deliveryBookings = collection({
  path: "deliveries/bookings",
  kind: "delivery",
  isAlwaysLive: true,
  of: DeliveryBooking,
  label: "eventManagement:records.delivery",
  errors: "eventDeliveries",
  nameOf: ({ referenceCode, organisation }) => `${referenceCode} ${organisation.name}`,
});

/**
 * The vehicle is still expected: nothing has happened at the gate and nobody has called it off. A
 * delivery marked as not arrived isn't open, which is why `canChange` adds it separately.
 */
export const isOpen = ({ status }: Pick<DeliveryBooking, "status">): boolean =>
  status === "requested" || status === "approved";

/** It can still be moved or cancelled. */
export const canChange = (booking: Pick<DeliveryBooking, "status">): boolean =>
  isOpen(booking) || booking.status === "not_arrived";

/** By day and time, which are written so that they sort. */
export const byWindow = (one: Pick<DeliveryWindow, "day" | "startTime">, other: typeof one): number =>
  one.day.localeCompare(other.day) || one.startTime.localeCompare(other.startTime);

/**
 * Just the fields that the rules depend on, so they can be asked without a whole booking.
 */
type Ruled = Pick<DeliveryBooking, "status" | "late" | "otherDay" | "approval">;

/** What the gate can do with a delivery now. */
export function gateSteps({ status, late, otherDay, approval }: Ruled) {
  const isRequested = status === "requested";
  // True only for a pending request that this user may answer. A missing approval gives false, not
  // undefined.
  const decide = isRequested && approval?.status === "pending" && approval.canDecide;
  // A vehicle may stand at the gate before those who are asked have answered.
  const checkIn = status === "approved" || (isRequested && !decide);
  // A request that the user may decide on offers the decision in place of the check-in; once
  // somebody else has to answer, the check-in is offered instead.
  const checkOut = status === "arrived";
  // An approved delivery for another day can be marked as not arrived only when it is late: `late`
  // false with `otherDay` true gives false, and `late` true gives true. An arrived delivery gets
  // no `undo` here, only the check-out.
  return {
    decide,
    checkIn,
    checkOut,
    noShow: status === "approved" && (late || !otherDay),
    undo: status === "departed" || status === "not_arrived",
  };
}

/** A reason may get a vehicle past it. A colleague's change is named so, or comes with what they have saved. */
export const isOverridable = (failure: unknown): boolean =>
  [400, 409, 422].includes(failureStatus(failure) ?? 0) &&
  !(isVersionConflict(failure) && (failureCode(failure) === "version_conflict" || conflictCopyOf(failure)));

/**
 * Refusals that have a text of their own under `errors.`. `isOverridable` doesn't consult this
 * list, so a code that isn't in it can still be answered with a reason.
 */
const GATE_REFUSALS = ["late", "early", "other_day", "not_approved"];

type WindowInput = Omit<DeliveryWindow, "id" | "version">;
type NewDelivery = DeliveryDetails & { organisationId: string; windowId: string };

/** What becomes of arrival windows and deliveries. `notify` has the outside teams concerned told by email. */
export function useDeliveryActions(eventId: string) {
  const { t, errorMessage } = useDeliveryLabels();
  const path = `event/${eventId}/deliveries`;
  // Spread first into each write, so that `arrive` can put its own `failure` over this one.
  const shared = { refreshes: { path }, failure: errorMessage };
  const atGate = Object.fromEntries(GATE_REFUSALS.map((code) => [code, t(`errors.${code}`)]));
  // Posts one action on a booking and reads the delivery from the answer. A version of 0, as in
  // the copy handed to `readSaved`, becomes undefined through `||` and so drops out of the JSON
  // body: an action on such a copy is sent without a version to compare.
  const act = async (booking: DeliveryBooking, action: string, body: object, attempt: Attempt) =>
    readSaved(
      DeliveryBooking,
      await apiClient.post(
        `${path}/bookings/${booking.id}/${action}`,
        { ...toServerBody(body), expected_version: booking.version || undefined },
        attempt,
      ),
      { ...booking, version: 0 },
    );
  // For actions that need nothing but the booking. The booking itself is the input, so
  // `pendingInput` is the booking too and not an object around it.
  const step = (action: string) => ({
    ...shared,
    write: (booking: DeliveryBooking, attempt: Attempt) => act(booking, action, {}, attempt),
  });

  return {
    createWindow: useWrite({
      ...shared,
      write: (input: WindowInput, attempt) => apiClient.post(`${path}/windows`, toServerBody(input), attempt),
      success: t("windows.added"),
    }),
    updateWindow: useWrite({
      ...shared,
      // The version is that of the window the form was opened on, not one from the input, whose
      // type leaves it out.
      write: ({ window, input, notify }: { window: DeliveryWindow; input: WindowInput; notify: boolean }, attempt) =>
        apiClient.patch(
          `${path}/windows/${window.id}`,
          { ...toServerBody(input), notify, expected_version: window.version },
          attempt,
        ),
      success: t("windows.saved"),
    }),
    removeWindow: useWrite({
      ...shared,
      // The version travels as a query parameter here, beside whatever the attempt already brings
      // for the request.
      write: ({ id: windowId, version }: DeliveryWindow, attempt) =>
        apiClient.delete(`${path}/windows/${windowId}`, { ...attempt, params: { expected_version: version } }),
      success: t("windows.removed"),
      confirm: {
        title: t("windows.removeTitle"),
        message: t("windows.removeBody"),
        confirmLabel: t("common:delete"),
        tone: "danger",
      },
    }),
    book: useWrite({
      ...shared,
      // Only the reference code is read from the answer, because the success text needs nothing
      // else.
      write: async (input: NewDelivery, attempt) =>
        readAnswer(
          record({ referenceCode: text }),
          await apiClient.post(`${path}/bookings`, toServerBody(input), attempt),
        ),
      success: ({ referenceCode }) => t("bookings.booked", { code: referenceCode }),
    }),
    update: useWrite({
      ...shared,
      write: ({ booking, details }: { booking: DeliveryBooking; details: DeliveryDetails }, attempt) =>
        apiClient.patch(
          `${path}/bookings/${booking.id}`,
          { ...toServerBody(details), expected_version: booking.version },
          attempt,
        ),
    }),
    move: useWrite({
      ...shared,
      write: (input: { booking: DeliveryBooking; windowId: string; notify: boolean }, attempt) =>
        act(input.booking, "move", { windowId: input.windowId, notify: input.notify }, attempt),
      success: (_, { booking }) => t("bookings.moved", { code: booking.referenceCode }),
    }),
    cancel: useWrite({
      ...shared,
      // `how` is what remains beside the booking, the reason and `notify`, and it becomes the body
      // as it is.
      write: ({ booking, ...how }: { booking: DeliveryBooking; reason: string; notify: boolean }, attempt) =>
        act(booking, "cancel", how, attempt),
      success: (_, { booking }) => t("bookings.cancelled", { code: booking.referenceCode }),
    }),
    arrive: useWrite({
      ...shared,
      // A refusal that a reason may get past takes its text from the gate's own list, with a
      // generic one for other codes. `useGate` compares with that same `errors.generic` text to
      // leave it out of the dialog, so the two must keep using one key.
      failure: (failure) =>
        isOverridable(failure) ? { ...atGate, otherwise: t("errors.generic") } : errorMessage(failure),
      // The first try goes without a reason; `useGate` calls again with one after an overridable
      // refusal.
      write: ({ booking, overrideReason }: { booking: DeliveryBooking; overrideReason?: string }, attempt) =>
        act(booking, "arrive", { overrideReason }, attempt),
    }),
    depart: useWrite(step("depart")),
    noShow: useWrite(step("no-show")),
    undo: useWrite(step("undo")),
  };
}

/** Approves or declines a delivery that an outside team has asked for. */
export function useDeliveryApproval(eventId: string) {
  const { decide } = useApprovalDecisions(eventId);
  return useWrite({
    async write(input: { booking: DeliveryBooking; decision: "approve" | "decline"; reason?: string }) {
      const { approvalId, version, step } = input.booking.approval ?? {};
      // The decision needs all three numbers. If the approval is absent, or one of them is missing
      // or 0, the write resolves without sending anything.
      if (!approvalId || !version || !step) return;
      const options = { reason: input.reason };
      await decide({ approval: { id: approvalId, version, step }, decision: input.decision, options });
    },
    refreshes: { path: `event/${eventId}/deliveries` },
  });
}
