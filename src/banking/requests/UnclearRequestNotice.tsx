import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";

interface UnclearRequestNoticeProps {
  /** What `useBankingWrite` gives for a create. */
  of: { isUnclear: boolean; isPending: boolean; checkAgain?: () => unknown };
}

/** Stands in the form of a create that moves money, and warns while its last try has no known outcome. */
export function UnclearRequestNotice({ of: { isUnclear, isPending, checkAgain } }: UnclearRequestNoticeProps) {
  const { t } = useTranslation("vaultSca", { keyPrefix: "request" });
  const { forgetErrors } = useForm();
  if (!isUnclear) return null;
  return (
    <Callout iconName="warning">
      <p>{t(checkAgain ? "checkFirst" : "leftUnclear")}</p>
      {checkAgain && (
        <Button
          variant="tertiary"
          className="tw:mt-2"
          isLoading={isPending}
          onClick={() => {
            forgetErrors();
            checkAgain();
          }}
          data-confirms
        >
          {t("checkAgain")}
        </Button>
      )}
    </Callout>
  );
}
