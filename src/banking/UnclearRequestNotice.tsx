import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

interface UnclearRequestNoticeProps {
  /** What `useBankingWrite` gives for a create. */
  of: { isUnclear: boolean; isPending: boolean; checkAgain?: () => void };
}

/** Stands in the form of a create that moves money, and warns while its last try has no known outcome. */
export function UnclearRequestNotice({ of: { isUnclear, isPending, checkAgain } }: UnclearRequestNoticeProps) {
  const { t } = useTranslation("vaultSca", { keyPrefix: "request" });
  if (!isUnclear) return null;
  return (
    <Callout iconName="warning">
      <p>{t(checkAgain ? "checkFirst" : "leftUnclear")}</p>
      {checkAgain && (
        <Button variant="tertiary" className="tw:mt-2" isLoading={isPending} onClick={checkAgain} data-confirms>
          {t("checkAgain")}
        </Button>
      )}
    </Callout>
  );
}
