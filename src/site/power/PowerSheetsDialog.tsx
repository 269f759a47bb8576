import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { useTraderLabels } from "../useTraderLabels";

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
  canManage: boolean;
  onClose: () => void;
}

/** What the traders need, for the whole site and zone by zone, each with a link for whoever lays the cables. */
export function PowerSheetsDialog({ eventId, canManage, onClose }: PowerSheetsDialogProps) {
  const { t, instant, errorMessage } = useTraderLabels();
  const path = `event/${eventId}/power-sheets`;
  const sheets = useQuery({
    ...listQuery({ path, of: SharedSheet }),
    meta: { follows: ["sales_vendor", "site_map_item"] },
  });
  const turn = useWrite({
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
          <ul className="tw:divide-y tw:divide-line">
            {rows.map((sheet) => {
              const { link, traders, amps, water } = sheet;
              const isTurning = turn.pendingInput?.sheet.id === sheet.id;
              return (
                <li key={sheet.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:py-3">
                  <div className="tw:grow">
                    <NotedCell
                      notes={[
                        t("powerSheet.totals", { traders, amps, water }),
                        link?.expiresAt && t("power.until", { when: instant(link.expiresAt) }),
                      ]}
                    >
                      <span className="tw:font-medium">{sheet.name ?? t("power.wholeSite")}</span>
                    </NotedCell>
                  </div>
                  {link && (
                    <Button
                      size="sm"
                      variant="tertiary"
                      onClick={() => void copyAndTell(shareableAddressOf(link.path), t("power.copied"))}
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
                </li>
              );
            })}
          </ul>
        )}
      </LoadState>
    </BaseModal>
  );
}
