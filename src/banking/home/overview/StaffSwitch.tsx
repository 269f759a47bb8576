/*
 * Renders a card that shows whether banking is on for a brand and offers to switch it the other
 * way. The card's button only opens the dialog; the request goes out once a reason has been
 * confirmed there.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Brand } from "@/kernel/brands/brand";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useBrandWrite } from "../../requests/useBrandWrite";

/** For the platform's staff: turns banking on or off for a brand. */
export function StaffSwitch({ brand }: { brand: Brand }) {
  const { t } = useTranslation("vault", { keyPrefix: "staffSwitch" });
  // Keeps the direction chosen when the button was pressed. If the brand refreshes while the
  // dialog is open, `next` flips, but the dialog's words and the value sent still match what the
  // person was asked. Undefined means closed.
  const [asked, setAsked] = useState<"On" | "Off">();
  // Also the ending of a translation key: an enabled brand gives "Off", so the button reads
  // `confirmOff`.
  const next = brand.isBankingEnabled ? "Off" : "On";
  const switchVault = useBrandWrite({
    brandId: brand.id,
    write: (body: { enabled: boolean; reason: string }, attempt) =>
      apiClient.post(`admin/brands/${encodeURIComponent(brand.id)}/vault`, body, attempt),
    refreshes: { brandId: brand.id },
    // Goes by the body that was sent, since `brand` may or may not have been refreshed by then.
    success: (_, { enabled }) => t(enabled ? "switchedOn" : "switchedOff"),
    failure: { 403: t("errors.forbidden"), otherwise: t("errors.generic") },
  });
  return (
    <Card
      title={t("title")}
      subtitle={t(brand.isBankingEnabled ? "isOn" : "isOff")}
      rightAction={
        <Button size="sm" variant="tertiary" onClick={() => setAsked(next)}>
          {t(`confirm${next}`)}
        </Button>
      }
    >
      <p className="tw:text-sm tw:text-ink-soft">{t("body")}</p>
      {asked && (
        <ReasonDialog
          title={t(`confirm${asked}Title`)}
          body={t(`confirm${asked}Body`, { brand: brand.displayName })}
          label={t("reason")}
          hint={t("reasonHint")}
          required={t("reasonRequired")}
          tone={asked === "Off" ? "danger" : "default"}
          confirmLabel={t(`confirm${asked}`)}
          onConfirm={(reason) => switchVault({ enabled: asked === "On", reason })}
          onClose={() => setAsked(undefined)}
        />
      )}
    </Card>
  );
}
