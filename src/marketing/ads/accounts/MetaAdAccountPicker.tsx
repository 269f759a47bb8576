/*
 * Lets the user choose which of the ad accounts offered under a selection the brand will advertise
 * from. The offered accounts are read for that selection, one of them is ticked in a dialog, and
 * confirming posts its external id together with the same selection. A read that fails with 404
 * gets a notice that the choice has expired, while other states of the read are left to LoadState.
 * As long as the write is pending, the buttons, the radios and the closing of the dialog are held.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { readAnswer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TwRadio } from "@/kit/inputs/TwRadio";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { AdNetworkAccount, PendingAdAccount } from "../ads-records";
import { adsPath } from "../ads-service";

interface Props {
  brandId: string;
  /**
   * Goes out twice: as a parameter of the read and in the body of the write, so the id is judged
   * against the same selection that listed it.
   */
  selection: string;
  /** The one that the brand advertises from so far. */
  connectedId?: string | null;
  onClose: () => void;
}

export function MetaAdAccountPicker({ brandId, selection, connectedId, onClose }: Props) {
  const { t } = useTranslation("ads", { keyPrefix: "picker" });
  const { t: common } = useTranslation();
  const path = adsPath(brandId, "pending-accounts");
  const pending = useQuery(listQuery({ path, of: PendingAdAccount, params: { selection } }));
  // Stays undefined until the user ticks something, so the default below can follow the list when
  // it arrives.
  const [picked, setPicked] = useState<string>();
  // Empty while the list loads or after its first read has failed, which leaves nothing to
  // confirm.
  const ids = pending.data?.map((account) => account.externalAccountId) ?? [];
  // The user's own tick wins, then the connected account, then the first in the list. With ids a,
  // b, c and connectedId b, b is ticked; with a connectedId that isn't offered, a is. An empty
  // list gives undefined, which hides the confirming button and relabels the other one as closing.
  const chosen = picked ?? ids.find((id) => id === connectedId) ?? ids[0];
  const select = useWrite({
    write: async (id: string, attempt) =>
      readAnswer(
        AdNetworkAccount,
        await apiClient.post(`${path}/select`, { selection, external_account_id: id }, attempt),
      ),
    refreshes: { path: adsPath(brandId, "accounts") },
    // A name made of spaces counts as missing, so the message never has a gap where the name
    // belongs.
    success: ({ name }) => (name.trim() ? t("connected", { name }) : t("connectedGeneric")),
    failure: t("failed"),
    onSuccess: onClose,
  });

  // The dialog's own onClose is cut short by the pending write, just as the cancel button is
  // disabled, so the dialog isn't dismissed before the outcome is known.
  return (
    <BaseModal
      isOpen
      title={t("title")}
      onClose={() => select.isPending || onClose()}
      actions={
        <>
          <Button variant="tertiary" disabled={select.isPending} onClick={onClose}>
            {chosen ? common("cancel") : t("close")}
          </Button>
          {chosen && (
            <Button data-confirms disabled={select.isPending} onClick={() => select.start(chosen)}>
              {t(select.isPending ? "connecting" : "connect")}
            </Button>
          )}
        </>
      }
    >
      {failureStatus(pending.error) === 404 ? (
        <EmptyState iconName="warning" title={t("expiredTitle")} description={t("expiredBody")} />
      ) : (
        <LoadState
          of={pending}
          failedTitle={t("errorTitle")}
          empty={<EmptyState title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {(accounts) => (
            <fieldset className="tw:flex tw:flex-col tw:gap-3" disabled={select.isPending}>
              <legend className="tw:mb-3 tw:text-ink-soft">{t("intro")}</legend>
              {accounts.map(({ externalAccountId: id, accountName, accountStatus }) => (
                <TwRadio
                  key={id}
                  name="meta-ad-account"
                  checked={id === chosen}
                  onChange={() => setPicked(id)}
                  label={
                    <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                      {accountName || id}
                      <Badge
                        as="span"
                        size="small"
                        text={t(accountStatus === 1 ? "statusActive" : "statusInactive")}
                        variant={accountStatus === 1 ? "success" : "silver"}
                      />
                    </span>
                  }
                />
              ))}
            </fieldset>
          )}
        </LoadState>
      )}
    </BaseModal>
  );
}
