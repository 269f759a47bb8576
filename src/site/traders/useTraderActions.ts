import { apiClient } from "@/kernel/api/api-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { collectionQuery } from "@/workspace/collection-rows";
import { siteMapPaths } from "../site-map";
import { traderPaymentDue, traders, type SeriesDate, type Trader } from "../traders";
import { useToldByEmail, wasEmailSent } from "./useToldByEmail";
import { useTraderLabels } from "../useTraderLabels";

type Versioned = Pick<Trader, "id" | "version">;

interface Placement {
  trader: Versioned;
  /** An area of the site map. */
  pitch: Versioned;
  /** Takes the pitch from whoever is on it. */
  replace?: boolean;
}

export interface Decision {
  trader: Versioned;
  decision: "approve" | "waitlist" | "decline";
  /** The email that tells the trader; none is sent without it. */
  email?: { subject: string; message: string };
}

interface SeriesDecision {
  trader: Versioned;
  date: SeriesDate;
  decision: "approve" | "decline";
}

/** What becomes of a trader. The site map is read again too: it has the versions by which the next pitch is given. */
export function useTraderActions(eventId: string) {
  const { vendorsT: t, errorMessage } = useTraderLabels();
  const told = useToldByEmail();
  const path = `event/${eventId}/sales-vendors`;
  const shared = { refreshes: { path: [path, ...siteMapPaths(eventId)] }, failure: errorMessage };
  return {
    decide: useWrite({
      ...shared,
      write: ({ trader, decision, email }: Decision, attempt) => {
        const body = { decision, notify: !!email, ...email, expected_version: trader.version };
        return apiClient.post(`${path}/${trader.id}/decide`, body, attempt);
      },
    }),
    /** On another date that the trader has applied for. */
    decideSeriesDate: useWrite({
      ...shared,
      refreshes: ({ date }: SeriesDecision) => ({ path: [path, `event/${date.eventId}/sales-vendors`] }),
      write: ({ trader, date, decision }: SeriesDecision, attempt) => {
        const body = { sales_vendor_id: Number(date.salesVendorId), decision };
        return apiClient.post(`${path}/${trader.id}/series-decision`, body, attempt);
      },
    }),
    place: useWrite({
      ...shared,
      write: ({ trader, pitch, replace = false }: Placement, attempt) => {
        const versions = { expected_version: trader.version, item_version: pitch.version };
        const body = { map_item_id: Number(pitch.id), ...versions, replace };
        return apiClient.post(`${path}/${trader.id}/place`, body, attempt);
      },
    }),
    /** Asks for what is due by now: the deposit, or everything. */
    invoice: useWrite({
      ...shared,
      refreshes: { path: [path, `event/${eventId}/trader-invoices`] },
      async write(trader: Trader, attempt) {
        // They owe what the price list says by now, whose changes don't count as theirs.
        await checkUnchanged(collectionQuery(traders, eventId), [trader], (rows) =>
          rows.flatMap((row) => (row.id === trader.id ? [traderPaymentDue(row)] : [])),
        );
        return apiClient.post(`${path}/${trader.id}/invoice`, { expected_version: trader.version }, attempt);
      },
      success: (answer, { businessName: name }) => told(wasEmailSent(answer), t("toasts.invoiceSent", { name })),
    }),
    /** Emails the trader the link to their own page. */
    sendPage: useWrite({
      ...shared,
      isLetter: true,
      write: ({ id, version }: Versioned & Pick<Trader, "businessName">, attempt) =>
        apiClient.post(`${path}/${id}/send-page`, { expected_version: version }, attempt),
      success: (_, { businessName }) => t("portal.isSent", { name: businessName }),
    }),
    stopPage: useWrite({
      ...shared,
      write: ({ id, version }: Versioned, attempt) =>
        apiClient.post(`${path}/${id}/stop-page`, { expected_version: version }, attempt),
      success: t("portal.isStopped"),
      confirm: {
        title: t("portal.stopTitle"),
        message: t("portal.stopBody"),
        confirmLabel: t("portal.stop"),
        tone: "danger",
      },
    }),
    unplace: useWrite({
      ...shared,
      write: ({ id, version }: Versioned, attempt) =>
        apiClient.post(`${path}/${id}/unplace`, { expected_version: version }, attempt),
    }),
  };
}
