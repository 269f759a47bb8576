/*
 * Puts a brand's movements and its conversions on one page and hosts the dialog for converting
 * money. The dialog opens from the button, or from an address with convert=1, which is acted on
 * once and then removed.
 */
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { vaultActivityWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ConversionList } from "../convert/ConversionList";
import { useConvertDialog } from "../convert/useConvertDialog";
import { ActivityList } from "./ActivityList";

export function BankingActivityPage() {
  const { t } = useTranslation("vaultMoney");
  const brand = useOpenBrand();
  const mayManage = useMay("brand.moveMoney");
  const convert = useConvertDialog(brand.id);
  // Held back while the convert dialog is up, so the tour doesn't run over it, as can happen when
  // the address opens it at once.
  useWalkthrough(vaultActivityWalkthrough, { enabled: !convert.dialog });

  const [params, setParams] = useSearchParams();
  const isAskedToConvert = params.get("convert") === "1";
  // An effect event sees the current params and dialog without making the effect depend on them.
  // Other parameters are kept, and replacing the history entry means that Back doesn't return to
  // convert=1 and open the dialog again.
  const answer = useEffectEvent(() => {
    convert.open();
    setParams(
      [...params].filter(([name]) => name !== "convert"),
      { replace: true },
    );
  });
  // Runs again just when the flag changes, so a later link with convert=1 on this same page opens
  // the dialog too.
  useEffect(() => {
    if (isAskedToConvert) answer();
  }, [isAskedToConvert]);

  return (
    <DashboardSectionShell
      title={t("activity.pageTitle")}
      subtitle={t("activity.pageSubtitle")}
      actions={
        mayManage && (
          <Button
            startIcon={<Icon name="sorting-arrows" />}
            data-walkthrough="vault-activity-convert"
            onClick={convert.open}
          >
            {t("convert.open")}
          </Button>
        )
      }
    >
      <ActivityList brandId={brand.id} />
      <ConversionList brandId={brand.id} mayManage={mayManage} />
      {convert.dialog}
    </DashboardSectionShell>
  );
}
