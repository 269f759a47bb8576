/*
 * Shows a select for each kind of automation and saves a choice at once, without a submit button.
 * The loaded settings become rows through automationRows, and a choice is written with the version
 * it was made from. Anyone but the owner sees the same values with the selects disabled.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { savePaymentSettings, usePaymentSettings } from "../../paying/payment-settings";
import { useBankingWrite } from "../../useBankingWrite";
import { proposalErrorKey, proposalsKey } from "./proposal";
import { automationRows } from "./proposal-rules";

export function FinanceHelpSettings({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultOrin");
  const { isOwner } = useOpenBrand();
  const settings = usePaymentSettings(brandId);
  const save = useBankingWrite({
    brandId,
    // Sends just the kind that changed; the computed key makes `kind` the property's name.
    write: ({ kind, mode, version }: { kind: string; mode: string; version: number }) =>
      savePaymentSettings(brandId, { automations: { [kind]: mode } }, version),
    refreshes: { queryKey: proposalsKey(brandId) },
    failure: (failure) => t(proposalErrorKey(failure)),
  });
  const optionOf = (value: string) => ({ value, label: t(`settings.modes.${value}`) });
  // During a save, the select concerned shows the chosen mode and the others keep their loaded
  // ones. If the save fails, the loaded mode is shown again once the input is no longer pending. A
  // further choice made meanwhile is ignored, as it would carry the same version as the save under
  // way.
  return (
    <LoadState of={settings} failedTitle={t("settings.loadError")}>
      {({ automations, version }) => (
        <div className="tw:flex tw:flex-col tw:gap-2 tw:text-sm">
          {!isOwner && <p className="tw:text-ink-soft">{t("settings.ownerOnly")}</p>}
          {automationRows(automations).map(({ kind, modes, mode }) => (
            <div key={kind} className="tw:grid tw:items-center tw:gap-x-4 tw:gap-y-1 tw:sm:grid-cols-[1fr_13rem]">
              <span>{t(`kinds.${kind}.title`)}</span>
              <Select
                ariaLabel={t(`kinds.${kind}.title`)}
                options={modes.map(optionOf)}
                value={optionOf(save.pendingInput?.kind === kind ? save.pendingInput.mode : mode)}
                disabled={!isOwner}
                onChange={(chosen) => chosen && !save.isPending && save.start({ kind, mode: chosen.value, version })}
              />
            </div>
          ))}
        </div>
      )}
    </LoadState>
  );
}
