/*
 * Shows whether payments need an approval and lets the brand's owner switch that on or off. The
 * setting is loaded with a version, and a change travels from the switch through a confirmation to
 * the write, which hands that version back. Anybody who is not the owner reads the same state as a
 * sentence.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { savePaymentSettings, usePaymentSettings } from "../payment-settings";
import { useBankingWrite } from "../../useBankingWrite";

export function ApprovalsPanel() {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "approvals" });
  const format = useFormat();
  const brand = useOpenBrand();
  const settings = usePaymentSettings(brand.id);
  const save = useBankingWrite({
    brandId: brand.id,
    // The version is the one that was on screen when the switch was used. A version_conflict has
    // its own message, apart from the general failure.
    write: ({ required, version }: { required: boolean; version: number }) =>
      savePaymentSettings(brand.id, { approval: { required } }, version),
    // Both directions are confirmed, with separate texts; only switching off is marked as
    // dangerous.
    confirm({ required }) {
      const texts = required ? "confirmOn" : "confirmOff";
      return {
        title: t(`${texts}.title`),
        message: t(`${texts}.body`),
        confirmLabel: t(`${texts}.confirm`),
        tone: required ? undefined : "danger",
      };
    },
    // Reads the value that was sent, not the loaded setting, so the message names the direction
    // the person chose.
    success: (_, { required }) => t(required ? "toast.turnedOn" : "toast.turnedOff"),
    failure: { version_conflict: t("toast.conflict"), otherwise: t("toast.error") },
  });

  // The switch shows the loaded setting and not the click, so it does not move when the
  // confirmation is declined. It is disabled during a write, which prevents a second one with the
  // same version. The line about the last change is left out when no name is recorded.
  return (
    <Card
      title={t("title")}
      aria-busy={settings.isLoading || save.isPending}
      data-walkthrough="vault-payments-approvals"
    >
      <LoadState of={settings} failedTitle={t("loadError")} loading={<LoadingPanel rows={1} label={t("loading")} />}>
        {({ version, approval: { required, updatedBy, updatedAt } }) => (
          <div className="tw:flex tw:flex-col tw:gap-2">
            {brand.isOwner ? (
              <SwitchField
                label={t("toggleLabel")}
                description={t(required ? "onHint" : "offHint")}
                checked={required}
                disabled={save.isPending}
                onChange={(_, isOn) => save.start({ required: isOn, version })}
              />
            ) : (
              <div>
                <p>{t(required ? "readOnlyOn" : "readOnlyOff")}</p>
                <p className="tw:text-sm tw:text-ink-soft">{t("ownerOnly")}</p>
              </div>
            )}
            {updatedBy.name && (
              <p className="tw:text-sm tw:text-ink-soft">
                {t("lastChanged", { name: updatedBy.name, date: format.day(updatedAt) })}
              </p>
            )}
          </div>
        )}
      </LoadState>
      {save.dialog}
    </Card>
  );
}
