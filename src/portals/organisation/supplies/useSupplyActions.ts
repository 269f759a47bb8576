/*
 * Sends a supplier's answers for the supply lines: a confirmation, an offer, its withdrawal or a
 * quote as a file. The writes share one path, link query and error text. Confirming and
 * withdrawing can be checked against the page afterwards, by looking the line up again with
 * `lineIn`.
 */
import { linkClient } from "@/kernel/api/api-client";
import { equipmentErrorText } from "@/site/equipment";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { toServerBody } from "@/workspace/collection";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery, sectionIn, type OrganisationPage } from "../organisation-link";
import { SuppliesData, type SupplyLine } from "./supplies";

interface SupplyOffer {
  lineId: string;
  quantity: number;
  unitCents: number | null;
  note: string;
}

/**
 * Searches the lines of all suppliers on the page, as an action knows the line's id but not whose
 * it is.
 */
const lineIn = (page: OrganisationPage, lineId: string): SupplyLine | undefined =>
  sectionIn(page, "supplies", SuppliesData)
    ?.suppliers.flatMap(({ lines }) => lines)
    .find((line) => line.id === lineId);

/** How a supplier answers for what the event wants from it. */
export function useSupplyActions(token: string) {
  const { t } = useEquipmentLabels();
  const path = `${organisationLinkPath(token)}/supplies`;
  const shared = {
    link: organisationLinkQuery(token),
    failure: equipmentErrorText,
  };
  return {
    confirmLines: useLinkAction({
      ...shared,
      write: (lines: SupplyLine[], attempt) => {
        // Sends back the quantity and days that the supplier had before it, not just the ids, so
        // the confirmation says what exactly was agreed to.
        const seen = lines.map(({ id, quantity, period }) => ({
          line_id: Number(id),
          quantity,
          starts_on: period?.startsOn,
          ends_on: period?.endsOn,
        }));
        return linkClient.post(`${path}/confirm`, { lines: seen }, attempt);
      },
      // Done once each line promises the quantity that was confirmed; one line of several that
      // doesn't is enough for false.
      isDone: (page, lines) => lines.every(({ id, quantity }) => lineIn(page, id)?.promised === quantity),
      success: t("supplierPage.confirmed"),
    }),
    ask: useLinkAction({
      ...shared,
      isLetter: true,
      write: (offer: SupplyOffer, attempt) => linkClient.post(`${path}/offers`, toServerBody(offer), attempt),
      // An offer rests on how many are wanted and when. A change of the line's notes alone doesn't
      // alter this.
      goesBy(page, { lineId }) {
        const line = lineIn(page, lineId);
        return line && [line.quantity, line.period];
      },
      success: t("supplierPage.offered"),
    }),
    withdraw: useLinkAction({
      ...shared,
      // Needs a line with a reply; the row shows its button for a pending one only.
      write: ({ reply }: SupplyLine, attempt) => linkClient.post(`${path}/offers/${reply!.id}/withdraw`, {}, attempt),
      // Holds when the reply is gone and also when another has taken its place.
      isDone: (page, { id, reply }) => lineIn(page, id)?.reply?.id !== reply?.id,
      success: t("supplierPage.withdrawn"),
    }),
    uploadQuote: useLinkAction({
      ...shared,
      write({ supplierId, list, file }: { supplierId: string; list: string; file: File }, attempt) {
        const form = new FormData();
        form.append("list", list);
        form.append("file", file);
        return linkClient.post(`${path}/${supplierId}/quotes`, form, attempt);
      },
      success: t("quotes.sent"),
    }),
  };
}
