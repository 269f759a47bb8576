/*
 * Lists the power sheets of an event and lets a manager share each one or stop sharing it. The
 * query fills the rows; a row's button sends the wanted state of its link, and the write then
 * refreshes the same path, so the new link or its absence arrives with the reloaded list. No copy
 * of the link's state is kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { linkAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LoadState } from "@/kit/status/LoadState";
import { useTraderLabels } from "../useTraderLabels";

/**
 * `link` is there only while the sheet is shared, and the row rests on that: it decides whether
 * there is something to copy and whether the other button shares or stops. A link without
 * `expiresAt` simply gets no note about its end.
 */
const SharedSheet = record({
  /** Of the zone; "0" for the whole site. */
  id,
  name: optional(text),
  traders: number,
  amps: number,
  water: number,
  link: optional(record({ path: text, expiresAt: optional(text) })),
});

interface PowerSheetsDialogProps {
  eventId: string;
  /**
   * Governs only sharing and stopping; a link that exists can be copied without it.
   */
  canManage: boolean;
  onClose: () => void;
}

/** What the traders need, for the whole site and zone by zone, each with a link for whoever lays the cables. */
export function PowerSheetsDialog({ eventId, canManage, onClose }: PowerSheetsDialogProps) {
  const { t, instant, errorMessage } = useTraderLabels();
  // The query, the write and its refresh all build on this one path. If they parted, a link could
  // be turned on or off while the list went on showing the old state.
  const path = `event/${eventId}/power-sheets`;
  const sheets = useQuery({
    ...listQuery({ path, of: SharedSheet }),
    meta: { follows: ["sales_vendor", "site_map_item"] },
  });
  const turn = useWrite({
    // `isOn` is the state wanted, not the present one: the button passes `!link`. A second request
    // made from the same row therefore asks for the same state again and doesn't undo the first.
    write: ({ sheet, isOn }: { sheet: Infer<typeof SharedSheet>; isOn: boolean }, attempt) =>
      apiClient.post(`${path}/${sheet.id}/link`, { is_on: isOn }, attempt),
    refreshes: { path },
    failure: errorMessage,
  });
  return (
    <BaseModal
      isOpen
      title={t("power.sheets")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("actions.close")}
        </Button>
      }
    >
      <LoadState of={sheets}>
        {(rows) => (
          <RecordList>
            {rows.map((sheet) => {
              const { link, traders, amps, water } = sheet;
              // One `turn` serves all the rows, so the pending sheet's id is compared to show the
              // wait only on the row that was clicked. With nothing pending the left side is
              // undefined and matches no row.
              const isTurning = turn.pendingInput?.sheet.id === sheet.id;
              return (
                <RecordRow
                  key={sheet.id}
                  title={sheet.name ?? t("power.wholeSite")}
                  notes={[
                    t("powerSheet.totals", { traders, amps, water }),
                    link?.expiresAt && t("power.until", { when: instant(link.expiresAt) }),
                  ]}
                >
                  {link && (
                    <Button
                      size="sm"
                      variant="tertiary"
                      onClick={() => void copyAndTell(linkAddressOf("power-sheet", link.path), t("power.copied"))}
                    >
                      {t("power.copy")}
                    </Button>
                  )}
                  {canManage && (
                    <Button
                      size="sm"
                      variant="tertiary"
                      data-confirms
                      isLoading={isTurning}
                      onClick={() => turn.start({ sheet, isOn: !link })}
                    >
                      {t(link ? "power.stop" : "power.share")}
                    </Button>
                  )}
                </RecordRow>
              );
            })}
          </RecordList>
        )}
      </LoadState>
    </BaseModal>
  );
}
