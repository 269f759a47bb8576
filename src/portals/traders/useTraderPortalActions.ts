/*
 * Builds the writes for a trader's listing, takings, vehicles, dates and moves. As with the page
 * actions, each answer goes through `readPage` and comes back as the whole page. Records that
 * others may change meanwhile are sent with the version the caller saw, and a conflict is told as
 * a change made elsewhere. Steps that give something up, a vehicle or a date, also carry the texts
 * for a confirmation.
 */
import { linkClient } from "@/kernel/api/api-client";
import { sentences } from "@/kit/values/sentences";
import { isTrading } from "@/site/traders";
import { useTraderLabels } from "@/site/useTraderLabels";
import { toServerBody } from "@/workspace/collection";
import { useTranslation } from "react-i18next";
import { useLinkWrite } from "../page/useLinkWrite";
import { traderLinkPath, traderLinkQuery, type TraderDate, type TraderPage, type TraderVehicle } from "./trader-link";
import { loadInTimesOf, readPage } from "./useTraderPageActions";

type ListingFields = Omit<NonNullable<TraderPage["listing"]>, "status" | "note" | "version">;

interface Declaration {
  grossCents: number;
  cardCents: number | null;
  cashCents: number | null;
  note: string;
}

interface VehicleWish {
  vehicle: string;
  plate: string;
  driverPhone: string;
  loadInSlotId: string;
}

/** What those who trade do on their page. */
export function useTraderPortalActions(token: string) {
  const { t, vendorsT, day } = useTraderLabels();
  const { t: sitePlanT } = useTranslation("eventSitePlan", { keyPrefix: "portal" });
  const path = traderLinkPath(token);
  // An action that sets its own `failure` replaces this one whole, which is why `bookVehicle`
  // spreads these texts in again before adding its own.
  const shared = {
    link: traderLinkQuery(token),
    failure: { version_conflict: t("portal.changedElsewhere"), otherwise: vendorsT("errors.generic") },
  };
  return {
    saveListing: useLinkWrite({
      ...shared,
      // Sends the version just once, without `saveFields`: any version conflict reaches the
      // trader, even if another field was changed.
      write: async ({ fields, version }: { fields: ListingFields; version: number }, attempt) =>
        readPage(
          await linkClient.put(`${path}/listing`, { ...toServerBody(fields), expected_version: version }, attempt),
        ),
      success: t("portal.listing.sent"),
    }),
    declareTakings: useLinkWrite({
      ...shared,
      async write({ declaration, reports }: { declaration: Declaration; reports: File[] }, attempt) {
        const form = new FormData();
        // The declaration travels as one JSON text beside the files, because separate form fields
        // would turn numbers into strings and a null `cardCents` into the word "null".
        form.append("declaration", JSON.stringify(toServerBody(declaration)));
        // Appended under the same name for each file, so several reports arrive as a list; with
        // none, the field is absent.
        for (const report of reports) form.append("reports[]", report);
        return readPage(await linkClient.post(`${path}/takings`, form, attempt));
      },
      success: t("portal.takings.sent"),
    }),
    bookVehicle: useLinkWrite({
      ...shared,
      write: async ({ loadInSlotId, ...details }: VehicleWish, attempt) => {
        // The slot is optional: "12" becomes 12, while an empty choice gives 0, which `|| null`
        // turns into null instead of a slot with the id 0.
        const body = { ...toServerBody(details), load_in_slot_id: Number(loadInSlotId) || null };
        return readPage(await linkClient.post(`${path}/vehicles`, body, attempt));
      },
      // Ties the booking to the slot's times as the trader saw them, by the same reading as
      // `bookLoadIn`.
      goesBy: (page, { loadInSlotId }) => loadInTimesOf(page, loadInSlotId),
      success: t("portal.vehicles.booked"),
      failure: { ...shared.failure, slot_full: vendorsT("portalPage.loadIn.slotFull") },
    }),
    cancelVehicle: useLinkWrite({
      ...shared,
      // No body is sent here, so the version goes along in `params`, and `attempt` is spread into
      // the same options to keep what it carries.
      write: async ({ id, version }: TraderVehicle, attempt) =>
        readPage(
          await linkClient.delete(`${path}/vehicles/${id}`, { ...attempt, params: { expected_version: version } }),
        ),
      confirm: ({ vehicle }) => ({
        title: t("portal.vehicles.cancelTitle", { vehicle }),
        message: t("portal.vehicles.cancelBody"),
        confirmLabel: t("portal.vehicles.cancel"),
        cancelLabel: t("portal.vehicles.keep"),
        tone: "danger",
      }),
      success: t("portal.vehicles.cancelled"),
    }),
    withdrawDate: useLinkWrite({
      ...shared,
      write: async ({ salesVendorId, version }: TraderDate, attempt) =>
        readPage(
          await linkClient.post(`${path}/dates/${salesVendorId}/withdraw`, { expected_version: version }, attempt),
        ),
      // The sentence about payment is added only for a date whose status counts as trading;
      // otherwise `sentences` is handed false in its place.
      confirm: ({ date, status }) => ({
        title: t("portal.dates.withdrawTitle", { date: day(date) }),
        message: sentences(t("portal.dates.withdrawBody"), isTrading({ status }) && t("portal.dates.withdrawPaid")),
        confirmLabel: t("portal.dates.withdraw"),
        tone: "danger",
      }),
      success: t("portal.dates.withdrawn"),
    }),
    askToMove: useLinkWrite({
      ...shared,
      write: async (reason: string, attempt) => readPage(await linkClient.post(`${path}/moves`, { reason }, attempt)),
      success: sitePlanT("sent"),
    }),
    withdrawMove: useLinkWrite({
      ...shared,
      // Goes by the move's id alone, with no version, and unlike its neighbours sets no success
      // text.
      write: async (moveId: string, attempt) =>
        readPage(await linkClient.post(`${path}/moves/${moveId}/withdraw`, {}, attempt)),
    }),
  };
}
