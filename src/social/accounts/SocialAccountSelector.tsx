/*
 * Offers a brand's accounts in a searchable select, if wanted with an entry for all of them. The
 * select works with string values while callers use a numeric id or null, so the component
 * converts in both directions.
 */
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import { socialAccountOptionLabel, type NamedAccount } from "./social-accounts";

interface SocialAccountSelectorProps {
  accounts: readonly (NamedAccount & { id: number })[];
  /** Null stands for all accounts, where that is offered, else for none yet. */
  value: number | null;
  onChange: (accountId: number | null) => void;
  /**
   * Adds the entry that reports null to onChange.
   */
  allowAll?: boolean;
  ariaLabel?: string;
  className?: string;
  walkthroughId?: string;
}

/**
 * Account 7 is matched as "7" and reported as 7 again, and null is matched as "all". Without
 * allowAll no option has that value, so the lookup ends in null and the placeholder shows.
 */
export function SocialAccountSelector(props: SocialAccountSelectorProps) {
  const { accounts, value, onChange, allowAll = false, ariaLabel, className, walkthroughId } = props;
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "accountSelector" });
  const { t: social } = useTranslation("social");
  const options = [
    ...(allowAll ? [{ value: "all", label: t("all") }] : []),
    ...accounts.map((account) => ({ value: String(account.id), label: socialAccountOptionLabel(account, social) })),
  ];
  return (
    <div className={className} data-walkthrough={walkthroughId}>
      <Select
        ariaLabel={ariaLabel ?? t("label")}
        placeholder={t("placeholder")}
        isSearchable
        wrapLabels
        options={options}
        value={options.find((option) => option.value === String(value ?? "all")) ?? null}
        onChange={(option) => option && onChange(option.value === "all" ? null : Number(option.value))}
      />
    </div>
  );
}
