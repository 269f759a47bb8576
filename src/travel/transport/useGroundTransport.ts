/*
 * Gathers the writes to an event's ground transport in one object, each wrapped by `useWrite` with
 * its request, its refreshes and its words for success and failure. Marks on pickups and runs are
 * first held against the current status with `checkUnchanged`. Marks on pickups and decisions on
 * replans also change the cached day through `atOnce`, ahead of the answer. Changes to a listed
 * row or a pickup's plan carry the version that they began from, as `expected_version`.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { field, readAnswer, record, text } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { showToast } from "@/kit/popups/toast";
import { toServerBody } from "@/workspace/collection";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { approveProposal, rejectProposal } from "@/workspace/proposals";
import { travelReservations } from "../travel-reservations";
import {
  groundDayQuery,
  groundPath,
  nextPickupStatus,
  Pickup,
  withMark,
  type Driver,
  type GroundDay,
  type PickupMark,
  type Replan,
  type ShuttleRoute,
  type Vehicle,
} from "./ground-day";
import { nextRunStatus, pickupMarkBody, pickupStatusIn, runMarkBody, runStatusIn, type RunMarkInput } from "./marks";

/**
 * Only whether a replan or a proposal came back matters here, as it decides which toast is shown.
 * Its contents aren't read.
 */
const isThere = field(Boolean);
const MovedFlight = record({ pickup: Pickup, replan: isThere });
const AskedReplan = record({ proposal: isThere });
const Named = record({ name: text });

/**
 * What `listOf` can serve: each of these has the `id` that goes into the path and the `version`
 * that goes along with a change.
 */
type Listed = Driver | Vehicle | ShuttleRoute;

/** The ways to change an event's ground transport. Each reads the day that is shown again. */
export function useGroundTransport(eventId: string, day: string) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics.errors" });
  const { t: logistics } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  const format = useFormat();
  const path = groundPath(eventId);
  const query = groundDayQuery(eventId, day);
  const { queryKey } = query;
  // A change here can also show in the event's travel reservations and in its `today`, so these
  // are read again along with the ground transport.
  const shared = {
    refreshes: { path: [path, `event/${eventId}/${travelReservations.path}`, `event/${eventId}/today`] },
    failure: describeLogisticsFailure,
  };

  /** Shows a change before the server has answered, and takes it back if the request fails. */
  async function atOnce<Answer>(
    change: (shown: GroundDay) => GroundDay,
    back: (shown: GroundDay) => GroundDay,
    send: () => Promise<Answer>,
  ): Promise<Answer> {
    // A read that is still under way could land after the patch and put the old day back over it.
    // With `exact` only the query for this very day is cancelled.
    await queryClient.cancelQueries({ queryKey, exact: true });
    // If the day isn't in the cache there is nothing to patch, and the request is sent all the
    // same.
    patchQuery<GroundDay>(queryKey, (shown) => shown && change(shown));
    try {
      return await send();
    } catch (failure) {
      // This works on the day as it is by now instead of restoring an earlier copy, so other
      // changes that reached the cache during the request are kept.
      patchQuery<GroundDay>(queryKey, (shown) => shown && back(shown));
      // Passed on, since otherwise the write would count as a success.
      throw failure;
    }
  }

  // The three lists share their requests and differ only in the last part of the path, `name`.
  const listOf = <Row extends Listed>(name: string) => ({
    // With a row this is a change to it, sent with its version. Without one the values are posted
    // as a new entry.
    save: async ({ row, values }: { row?: Row; values: object }, attempt: Attempt) =>
      row
        ? apiClient.patch(
            `${path}/${name}/${row.id}`,
            { ...toServerBody(values), expected_version: row.version },
            attempt,
          )
        : apiClient.post(`${path}/${name}`, toServerBody(values), attempt),
    // The version goes as a parameter here, as the request is given no body.
    remove: (row: Row, attempt: Attempt) =>
      apiClient.delete(`${path}/${name}/${row.id}`, { ...attempt, params: { expected_version: row.version } }),
  });
  const [drivers, vehicles, shuttles] = [
    listOf<Driver>("drivers"),
    listOf<Vehicle>("vehicles"),
    listOf<ShuttleRoute>("shuttles"),
  ];
  const toast = (key: string) => t(`planner.toasts.${key}`);

  return {
    markPickup: useWrite({
      ...shared,
      async write({ pickup, mark }: { pickup: Pickup; mark: PickupMark }, attempt) {
        // The driver may have been faster. Two who mark the same agree.
        const statusNow = (shown: Pick<GroundDay, "pickups">) => {
          // A pickup that is no longer in the day gives undefined, which differs from the status
          // that was shown.
          const now = pickupStatusIn(shown, pickup);
          // If the pickup already has the status that this mark leads to, the old one is reported,
          // so that it counts as unchanged. Say "assigned" was shown and the mark is "picked_up":
          // a pickup that is "en_route" by now gives "assigned", but a "cancelled" one gives
          // "cancelled" and so differs.
          return [now === nextPickupStatus(pickup.status, mark) ? pickup.status : now];
        };
        // The pickup as it was shown is wrapped as a day with one pickup, so that `statusNow` can
        // read it too. This has to come before `atOnce`, which writes the new status into the same
        // cached day.
        await checkUnchanged(query, { pickups: [pickup] }, statusNow, { isUrgent: true });
        await atOnce(
          (shown) => ({ ...shown, pickups: withMark(shown.pickups, pickup, mark) }),
          (shown) => ({ ...shown, pickups: shown.pickups.map((each) => (each.id === pickup.id ? pickup : each)) }),
          () => apiClient.post(`${path}/marks`, { ...pickupMarkBody(pickup.id, mark), request_key: attempt.key }),
        );
      },
    }),
    markRun: useWrite({
      ...shared,
      // Unlike a pickup's mark, this one doesn't touch the cached day itself. The new status comes
      // with the refresh.
      async write(input: RunMarkInput, attempt) {
        const { route, run } = input;
        const statusNow = (shown: Parameters<typeof runStatusIn>[0]) => {
          const now = runStatusIn(shown, input);
          // The same agreement as for pickups: when an "arrived" run is undone and is found
          // "departed" already, that counts as unchanged.
          return [now === nextRunStatus(input) ? run.status : now];
        };
        await checkUnchanged(query, { shuttles: [{ route, runs: [run] }] }, statusNow, { isUrgent: true });
        await apiClient.post(`${path}/marks`, { ...runMarkBody(input), request_key: attempt.key });
      },
    }),

    saveShuttle: useWrite({
      ...shared,
      write: shuttles.save,
      success: (_, { row }) => t(row ? "toasts.shuttleSaved" : "toasts.shuttleAdded"),
    }),
    removeShuttle: useWrite({
      ...shared,
      write: shuttles.remove,
      success: t("toasts.shuttleRemoved"),
      confirm: ({ name }) => ({
        title: t("form.removeTitle", { name }),
        message: t("form.removeBody"),
        confirmLabel: t("form.remove"),
        tone: "danger",
      }),
    }),

    saveDriver: useWrite({
      ...shared,
      write: drivers.save,
      // `values` is typed as no more than an object, so the name of a new driver is read from the
      // answer.
      success: (answer, { row }) =>
        row ? toast("driverSaved") : t("planner.toasts.driverAdded", { name: readAnswer(Named, answer).name }),
    }),
    removeDriver: useWrite({
      ...shared,
      write: drivers.remove,
      success: toast("driverRemoved"),
      confirm: ({ name }) => ({
        title: t("planner.removeDriverTitle", { name }),
        message: t("planner.removeDriverBody"),
        confirmLabel: logistics("remove"),
        cancelLabel: logistics("keep"),
        tone: "danger",
      }),
    }),
    saveVehicle: useWrite({
      ...shared,
      write: vehicles.save,
      success: (answer, { row }) =>
        row ? toast("vehicleSaved") : t("planner.toasts.vehicleAdded", { name: readAnswer(Named, answer).name }),
    }),
    removeVehicle: useWrite({
      ...shared,
      write: vehicles.remove,
      success: toast("vehicleRemoved"),
      confirm: ({ name }) => ({
        title: t("planner.removeVehicleTitle", { name }),
        message: t("planner.removeVehicleBody"),
        confirmLabel: logistics("remove"),
        cancelLabel: logistics("keep"),
        tone: "danger",
      }),
    }),

    planPickup: useWrite({
      ...shared,
      write: async (
        { pickup, changes, allowWarnings }: { pickup: Pickup; changes: object; allowWarnings: boolean },
        attempt,
      ) => {
        // The version comes after the spread, so nothing in `changes` can replace it.
        const body = { ...changes, expected_version: pickup.version, ...(allowWarnings && { allow_warnings: true }) };
        return readAnswer(Pickup, await apiClient.patch(`${path}/pickups/${pickup.id}`, body, attempt));
      },
      success: ({ travellerName }) => t("planner.toasts.planned", { name: travellerName }),
    }),
    flightLate: useWrite({
      ...shared,
      write: async ({ pickup, minutes }: { pickup: Pickup; minutes: number }, attempt) => {
        const body = { minutes, expected_version: pickup.version };
        return readAnswer(MovedFlight, await apiClient.post(`${path}/pickups/${pickup.id}/flight-late`, body, attempt));
      },
      // The time is taken from the pickup in the answer, as the one that was handed in still has
      // the time from before the move.
      success: ({ pickup, replan }) =>
        t(replan ? "planner.toasts.movedWithReplan" : "planner.toasts.moved", { time: format.clock(pickup.pickupAt) }),
    }),
    askReplan: useWrite({
      ...shared,
      write: async (_: void, attempt) =>
        readAnswer(AskedReplan, await apiClient.post(`${path}/replans`, { day }, attempt)),
      // An answer without a proposal is a success too, and has its own words.
      success: ({ proposal }) => toast(proposal ? "replanReady" : "noReplan"),
    }),
    decideReplan: useWrite({
      ...shared,
      // Stands after `...shared` and so replaces the failure words from there.
      failure: () => common("generic"),
      write: ({ replan, isApproved }: { replan: Replan; isApproved: boolean }, attempt) => {
        const { proposalId, version: expectedVersion } = replan;
        const decide = isApproved ? approveProposal : rejectProposal;
        // Turns a change to the replans into a change to the whole day, as `atOnce` wants it. It
        // copies each level that it touches and leaves the cached objects as they are.
        const withReplans = (replans: (shown: Replan[]) => Replan[]) => (shown: GroundDay) => ({
          ...shown,
          planner: { ...shown.planner, replans: replans(shown.planner.replans) },
        });
        // The replan leaves the list whether it is approved or rejected. If the request fails, it
        // is added again at the end.
        return atOnce(
          withReplans((shown) => shown.filter((each) => each.proposalId !== proposalId)),
          withReplans((shown) => [...shown, replan]),
          () => decide(eventId, proposalId, { expectedVersion }, attempt),
        );
      },
      // An approval can be answered without an error and still have the status "failed". Nothing
      // is thrown then, so `atOnce` doesn't bring the replan back. The toast has to be chosen
      // here, because its tone depends on the answer.
      onSuccess({ status, errorCode }, { isApproved }) {
        if (isApproved && status === "failed")
          showToast(
            errorCode === "plan_changed_since" ? common("plan_changed_since") : t("planner.replans.failed"),
            "error",
          );
        else showToast(toast(isApproved ? "replanApproved" : "replanDismissed"), "success");
      },
    }),
  };
}
export type GroundTransport = ReturnType<typeof useGroundTransport>;
