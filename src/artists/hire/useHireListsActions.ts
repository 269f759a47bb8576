/*
 * Turns each change of an event's hire and shopping lists into a useWrite, with addresses built
 * from one base path. Input passes through toServerBody, and ids that are set by hand go through
 * toServerId or Number. Changes to a record that already exists mostly send the version it was
 * read with, through versionOf, so callers hand over the whole record and not just its id.
 * Afterwards the lists and the committed amounts are refreshed, unless a write names its own
 * refreshes.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, readAnswer, record, text } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { asClock } from "@/kernel/format/wall-clock";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { toServerBody } from "@/workspace/collection";
import { useHireListsFormat } from "../useHireListsFormat";
import {
  hireListsPath,
  isPromised,
  type HireLine,
  type HireNeed,
  type HirePackage,
  type HireSettings,
  type HireSupplier,
} from "./hire";
import { useHireListsErrorText } from "./useHireListsErrorText";

/** A supplier who is known, or a new one by their name; without either, nobody. */
export interface SupplierChoice {
  supplierId: string | null;
  supplierName: string;
}

interface HireLineInput extends SupplierChoice {
  name: string;
  category: string;
  unitCents: number | null;
  notes: string;
  startsOn: string;
  endsOn: string;
}

/**
 * Serves both addNeed and updateNeed. The line isn't part of it: addNeed gets the line beside the
 * input, and an existing need changes its line through moveNeed.
 */
export interface HireNeedInput {
  quantity: number;
  talentBookingId: string | null;
  stageId: string | null;
  days: string[];
  shared?: boolean;
  dressingRoom?: string | null;
}

type HireSupplierInput = Pick<HireSupplier, "name" | "email" | "deliveryAt" | "collectionAt">;
export type HirePackageInput = Pick<HirePackage, "name" | "items">;

interface SupplierSendInput {
  to: string[];
  subject: string;
  bodyText: string;
}

/**
 * One supplier's share of one list. Sending, marking as sent and ordering work on this pair and
 * not on single lines.
 */
interface ToSupplier {
  list: string;
  supplierId: string;
}

/**
 * The two times are taken out because they need asClock, and the rest passes unchanged. With a
 * partial input a time may be missing: the && then leaves undefined, null or an empty text as it
 * is, and asClock is called only with a real value.
 */
const toSupplierBody = ({ deliveryAt, collectionAt, ...supplier }: Partial<HireSupplierInput>) =>
  toServerBody({
    ...supplier,
    deliveryAt: deliveryAt && asClock(deliveryAt),
    collectionAt: collectionAt && asClock(collectionAt),
  });

/**
 * Takes anything with a version, so lines, needs, suppliers, packages and settings share it. The
 * record has to be the one the user was looking at: with a fresher version the server couldn't
 * notice a change made in between.
 */
const versionOf = ({ version }: { version: number }) => ({ expected_version: version });

/** Everything that can be done with the hire and shopping lists. */
export function useHireListsActions(eventId: string) {
  const { t } = useHireListsFormat();
  const path = hireListsPath(eventId);
  // What is ordered counts as committed.
  const shared = {
    refreshes: { path: [path, `event/${eventId}/purchase-orders/commitments`] },
    failure: useHireListsErrorText(),
  };
  // For the supplier "7" and the list "hire" this gives the base path followed by
  // /suppliers/7/hire, to which the callers add /send, /mark-sent or /purchase-order.
  const ofSupplier = ({ list, supplierId }: ToSupplier) => `${path}/suppliers/${supplierId}/${list}`;
  return {
    addLine: useWrite({
      ...shared,
      // Quantity and days are given only when a line is created. HireLineInput lacks them, so
      // updateLine can't change them.
      write: (input: HireLineInput & { list: string; quantity: number; days: string[] }, attempt) =>
        apiClient.post(`${path}/lines`, toServerBody(input), attempt),
    }),
    updateLine: useWrite({
      ...shared,
      // The input is partial, so a caller can pass just the fields to change. The version is
      // spread last, so that nothing in the input can replace it.
      write: ({ line, input }: { line: HireLine; input: Partial<HireLineInput> }) =>
        apiClient.patch(`${path}/lines/${line.id}`, { ...toServerBody(input), ...versionOf(line) }),
    }),
    setStatus: useWrite({
      ...shared,
      // Shares its address with updateLine but sends the status alone, which HireLineInput doesn't
      // contain.
      write: ({ line, status }: { line: HireLine; status: string }) =>
        apiClient.patch(`${path}/lines/${line.id}`, { status, ...versionOf(line) }),
      // The line is the one the caller passed in, so isPromised judges it as it was before the
      // status changed. The warning comes only when a promised line is cancelled; other changes
      // give undefined as their text.
      success: (_, { line, status }) =>
        status === "cancelled" && isPromised(line) ? t("confirm.stillOrdered") : undefined,
    }),
    removeLine: useWrite({
      ...shared,
      // Removing is a POST to its own address and not a DELETE, and restoreLine is its counterpart
      // for the same line id. Neither sends a version.
      write: ({ id: lineId }: HireLine, attempt) => apiClient.post(`${path}/lines/${lineId}/remove`, {}, attempt),
      // The name is split off for the title, and the rest of the line still has what isPromised
      // needs. For a line that isn't promised the second argument of sentences is false, which
      // leaves the plain question.
      confirm: ({ name, ...line }) => ({
        title: t("confirm.removeTitle", { name }),
        message: sentences(t("confirm.removeBody"), isPromised(line) && t("confirm.stillOrdered")),
        confirmLabel: t("confirm.remove"),
        tone: "danger",
      }),
    }),
    restoreLine: useWrite({
      ...shared,
      write: ({ id: lineId }: HireLine, attempt) => apiClient.post(`${path}/lines/${lineId}/restore`, {}, attempt),
    }),
    mergeLine: useWrite({
      ...shared,
      // The address and the version belong to the line that is merged away, and the line it goes
      // into is named only by its id. Swapping the two would merge in the wrong direction.
      write: ({ line, into }: { line: HireLine; into: HireLine }, attempt) =>
        apiClient.post(`${path}/lines/${line.id}/merge`, { into_id: toServerId(into.id), ...versionOf(line) }, attempt),
      success: (_, { into }) => t("toasts.merged", { name: into.name }),
    }),
    addNeed: useWrite({
      ...shared,
      // The line id is written after the spread input, so it decides which line the need belongs
      // to whatever the input holds.
      write: ({ lineId, input }: { lineId: string; input: HireNeedInput }, attempt) =>
        apiClient.post(`${path}/needs`, { ...toServerBody(input), line_id: toServerId(lineId) }, attempt),
    }),
    updateNeed: useWrite({
      ...shared,
      write: ({ need, input }: { need: HireNeed; input: HireNeedInput }) =>
        apiClient.patch(`${path}/needs/${need.id}`, { ...toServerBody(input), ...versionOf(need) }),
    }),
    removeNeed: useWrite({
      ...shared,
      write: ({ id: needId }: HireNeed, attempt) => apiClient.post(`${path}/needs/${needId}/remove`, {}, attempt),
    }),
    moveNeed: useWrite({
      ...shared,
      // Uses the address of updateNeed but sends only the new line, so quantity, place and days
      // aren't part of the request. The version is that of the need, not of either line.
      write: ({ need, lineId }: { need: HireNeed; lineId: string }) =>
        apiClient.patch(`${path}/needs/${need.id}`, { line_id: toServerId(lineId), ...versionOf(need) }),
    }),
    /** A rider has changed: "keep" what was planned, or "update" it to what the rider says. */
    answerRiderChange: useWrite({
      ...shared,
      // The version goes along because the decision is about the need as the user saw it.
      write: ({ need, decision }: { need: HireNeed; decision: "keep" | "update" }, attempt) =>
        apiClient.post(`${path}/needs/${need.id}/rider-change`, { decision, ...versionOf(need) }, attempt),
    }),
    saveSettings: useWrite({
      ...shared,
      // The old settings supply the version and the input the new values. The input type leaves
      // the version out, so it can come from one place only.
      write: ({ settings, input }: { settings: HireSettings; input: Omit<HireSettings, "version"> }) =>
        apiClient.put(`${path}/settings`, { ...toServerBody(input), ...versionOf(settings) }),
    }),
    addSupplier: useWrite({
      ...shared,
      write: (input: HireSupplierInput, attempt) => apiClient.post(`${path}/suppliers`, toSupplierBody(input), attempt),
    }),
    updateSupplier: useWrite({
      ...shared,
      // Even a partial change has to go through toSupplierBody and not plain toServerBody, or a
      // changed delivery or collection time would skip asClock.
      write: ({ supplier, input }: { supplier: HireSupplier; input: Partial<HireSupplierInput> }) =>
        apiClient.patch(`${path}/suppliers/${supplier.id}`, { ...toSupplierBody(input), ...versionOf(supplier) }),
    }),
    /** Tells how sure it is that the email went out. */
    send: useWrite({
      ...shared,
      isLetter: true,
      // Taking the input out leaves list and supplierId in to, which is just what ofSupplier
      // needs. The answer is read as a record with a text called delivery, and that is what the
      // caller gets back.
      write: async ({ input, ...to }: ToSupplier & { input: SupplierSendInput }, attempt) =>
        readAnswer(
          record({ delivery: text }),
          await apiClient.post(`${ofSupplier(to)}/send`, toServerBody(input), attempt),
        ),
    }),
    markSent: useWrite({
      ...shared,
      write: (to: ToSupplier, attempt) => apiClient.post(`${ofSupplier(to)}/mark-sent`, {}, attempt),
      success: t("toasts.markedSent"),
    }),
    purchaseOrder: useWrite({
      ...shared,
      refreshes: { path: [path, `event/${eventId}/purchase-orders`, `event/${eventId}/payments-due`] },
      // The refreshes just above replace the shared ones as a whole, which is why the path of the
      // lists is named again beside the purchase orders and the payments due. The answer is read
      // into a record because the success text needs the order's number.
      write: async (to: ToSupplier, attempt) =>
        readAnswer(
          record({ id, poNumber: text }),
          await apiClient.post(`${ofSupplier(to)}/purchase-order`, {}, attempt),
        ),
      // Uses the result of write, unlike the other success texts here, which use what the caller
      // passed in or nothing at all.
      success: ({ poNumber }) => t("toasts.ordered", { number: poNumber }),
    }),
    addPackage: useWrite({
      ...shared,
      write: (input: HirePackageInput, attempt) => apiClient.post(`${path}/packages`, toServerBody(input), attempt),
    }),
    updatePackage: useWrite({
      ...shared,
      write: ({ pkg, input }: { pkg: HirePackage; input: HirePackageInput }) =>
        apiClient.patch(`${path}/packages/${pkg.id}`, { ...toServerBody(input), ...versionOf(pkg) }),
    }),
    removePackage: useWrite({
      ...shared,
      // Unlike the removal of a line or need this is a DELETE, and it sends neither a version nor
      // the attempt.
      write: ({ id: packageId }: HirePackage) => apiClient.delete(`${path}/packages/${packageId}`),
      confirm: ({ name }) => ({
        title: t("packages.removeTitle", { name }),
        message: t("packages.removeBody"),
        confirmLabel: t("packages.remove"),
        tone: "danger",
      }),
    }),
    applyPackage: useWrite({
      ...shared,
      // Booking ids are texts in the app but go out as numbers, so ["12", "15"] is sent as [12,
      // 15]. They have to be numeric texts.
      write: ({ packageId, bookingIds }: { packageId: string; bookingIds: string[] }, attempt) =>
        apiClient.post(`${path}/packages/${packageId}/apply`, { booking_ids: bookingIds.map(Number) }, attempt),
      // Counts the bookings that were asked for, so two ids give a count of 2 whatever the server
      // answers.
      success: (_, { bookingIds }) => t("toasts.applied", { count: bookingIds.length }),
    }),
    copyAct: useWrite({
      ...shared,
      // Copies within one list, from one act to another. Both ids are turned into numbers, as in
      // applyPackage.
      write: ({ list, from, to }: { list: string; from: string; to: string }, attempt) =>
        apiClient.post(`${path}/copy-act`, { list, from_id: Number(from), to_id: Number(to) }, attempt),
      success: t("toasts.copied"),
    }),
    /** Works the lists out again from the acts' riders. */
    sync: useWrite({
      ...shared,
      // The void parameter lets callers start this without an argument while the attempt stays in
      // second place, where useWrite passes it.
      write: (_: void, attempt) => apiClient.post(`${path}/sync`, {}, attempt),
    }),
  };
}

/**
 * Derived from the hook, so a write added or changed above reaches the users of this type by
 * itself.
 */
export type HireListsActions = ReturnType<typeof useHireListsActions>;
