/*
 * Sends a trader's placement on an area of the site map and handles the one refusal it can settle
 * itself: a pitch that is taken. The trader is looked up in `links`, the send goes through
 * `useTraderActions`, and on `pitch_taken` the map is read afresh to name the present holder in a
 * question. A yes runs `place` again with `replace` set, so one wish leads to two sends at most.
 */
import { failureCode } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { claimFailure } from "@/kernel/form/untold-failures";
import { notifySuccess } from "@/kernel/store/notices";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { showToast } from "@/kit/popups/toast";
import { sentenceList } from "@/kit/values/sentence-list";
import { titled } from "@/kit/values/sentences";
import { siteMapQuery, type SiteMapData, type SiteMapItem } from "../site-map";
import { useTraderActions } from "./useTraderActions";
import { useTraderLabels } from "../useTraderLabels";

/** Puts traders on pitches, and asks before one is taken from another trader. The screen places `dialog`. */
export function usePlaceTrader(eventId: string, { items, links }: Pick<SiteMapData, "items" | "links">) {
  const { t } = useTraderLabels();
  const { place: send } = useTraderActions(eventId);
  const { confirm, dialog } = useConfirm();

  async function place(traderId: string, pitch: SiteMapItem | undefined, replace = false): Promise<void> {
    const trader = links.traders.find(({ id }) => id === traderId);
    if (!trader) return;
    // An undefined pitch fails this test as well, so a drop on nothing gets the same toast as one
    // on an item of another kind.
    if (pitch?.kind !== "area") return void showToast(t("pitches.dropOnArea"), "warning");
    // Leaves out the target itself: a trader on A1 who is put on A1 again has had no other pitch,
    // while one moved from A1 to B2 has, and the success notice then says more.
    const hadPitch = items.some(({ id, salesVendorId }) => id !== pitch.id && salesVendorId === traderId);
    try {
      await send({ trader, pitch, replace });
      const isPlaced = t("pitches.placed", { name: trader.name, pitch: pitch.name });
      notifySuccess(hadPitch ? titled(isPlaced, t("pitches.tell")) : isPlaced);
    } catch (failure) {
      // With `replace` set the question has been answered already, so a second refusal ends here
      // instead of asking again.
      if (replace || failureCode(failure) !== "pitch_taken") return;
      claimFailure(failure);
      // A colleague may have given it away a moment ago.
      const now = await queryClient.fetchQuery({ ...siteMapQuery(eventId), staleTime: 0 }).catch(() => undefined);
      // The fresh item carries the version that the next send passes as `item_version`. The pitch
      // as it was dropped on stands in where the read failed or the item has left the map.
      const taken = now?.items.find(({ id }) => id === pitch.id) ?? pitch;
      const holder = (now?.links ?? links).traders.find(({ id }) => id === taken.salesVendorId)?.name ?? "";
      const isWanted = await confirm({
        title: t("pitches.taken.title", { pitch: taken.name }),
        message: sentenceList(t("pitches.taken.body", { name: trader.name, holder }), t("pitches.tell")),
        confirmLabel: t("pitches.taken.confirm"),
      });
      // Goes through the same checks with the fresh item, so one that is no longer an area ends in
      // the toast.
      if (isWanted) await place(traderId, taken, true);
    }
  }
  return { place: (...wish: Parameters<typeof place>) => void place(...wish), isPlacing: send.isPending, dialog };
}
