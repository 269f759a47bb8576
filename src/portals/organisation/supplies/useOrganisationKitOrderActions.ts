/*
 * Gives an organisation's page the two writes for kit orders, sending one and cancelling one. An
 * order carries the attempt's key, and `sendOnce` looks for that key among the page's orders, so
 * that one whose answer was lost isn't placed again. Cancelling names the version instead, and
 * reads from the page whether it is done.
 */
import { linkClient } from "@/kernel/api/api-client";
import { readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { equipmentErrorText, progressOf } from "@/site/equipment";
import type { KitOrder } from "@/site/kit-order";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { toServerBody } from "@/workspace/collection";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery, sectionIn } from "../organisation-link";
import { useSendOnce } from "../useSendOnce";
import { KitOrdersData, type KitOrderSent } from "./kit-orders";

const Ordered = record({ number: text });

export function useOrganisationKitOrderActions(token: string) {
  const { t } = useEquipmentLabels();
  const path = `${organisationLinkPath(token)}/kit-orders`;
  const shared = {
    link: organisationLinkQuery(token),
    failure: equipmentErrorText,
  };
  const sendOnce = useSendOnce<Infer<typeof Ordered>>({
    token,
    findIn: (page, key) =>
      sectionIn(page, "kit_orders", KitOrdersData)?.orders.find(({ requestKey }) => requestKey === key),
    firstArrived: ({ number }) => t("page.firstOrdered", { number }),
  });
  return {
    order: useLinkAction({
      ...shared,
      write: ({ lines, ...order }: KitOrder, attempt) =>
        sendOnce(attempt.key, async () => {
          // The lines are converted one by one, apart from the rest of the order, as each is a
          // record with field names of its own.
          const body = { ...toServerBody(order), lines: lines.map(toServerBody), request_key: attempt.key };
          return readAnswer(Ordered, await linkClient.post(path, body, attempt));
        }),
      // The prices of the ordered items, in the order of the page's items and not of the lines:
      // tables at £8.00 alone give [800]. Items that aren't ordered are left out, so their prices
      // don't matter here.
      goesBy: (page, { lines }) =>
        sectionIn(page, "kit_orders", KitOrdersData)
          ?.items.filter(({ id }) => lines.some(({ itemId }) => itemId === id))
          .map(({ priceCents }) => priceCents),
      success: (answer) => t("page.ordered", { number: answer?.number }),
    }),
    cancel: useLinkAction({
      ...shared,
      write: ({ id, version }: KitOrderSent, attempt) =>
        linkClient.post(`${path}/${id}/cancel`, { expected_version: version }, attempt),
      // Goes by `progressOf`, not by the raw status. The `!!` makes a page without the section
      // count as not done.
      isDone: (page, { id }) =>
        !!sectionIn(page, "kit_orders", KitOrdersData)?.orders.some(
          (order) => order.id === id && progressOf(order) === "cancelled",
        ),
      confirm: ({ number }) => ({
        title: t("page.cancelTitle", { number }),
        message: t("page.cancelBody"),
        confirmLabel: t("cancel.confirm"),
        cancelLabel: t("page.keep"),
        tone: "danger",
      }),
      success: (_, { number }) => t("page.cancelled", { number }),
    }),
  };
}
