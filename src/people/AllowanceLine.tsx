/*
 * Shows an organisation's named passes as a bare count where there is no limit, otherwise as a bar
 * above a text that also serves as the bar's label.
 */
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { OrganisationAllowance } from "./organisations";
import { useOrganisationLabels } from "./useOrganisationLabels";

/** How many of its passes an organisation has named. */
export function AllowanceLine({
  allowance,
}: {
  allowance: Pick<OrganisationAllowance, "quota" | "named" | "remaining">;
}) {
  const { t } = useOrganisationLabels();
  const { quota, named, remaining } = allowance;
  // A quota of 0 is a limit too and goes on to the bar, which is then full instead of dividing by
  // 0. With 3 of 12 named it stands at 25.
  if (quota === null) return <span>{t("allowance.noLimit", { count: named })}</span>;
  const label = `${t("allowance.named", { named, quota })} · ${t("allowance.left", { count: remaining })}`;
  return (
    <span className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5">
      <ProgressBar size="thin" value={quota ? (named / quota) * 100 : 100} hasDotAtZero={false} ariaLabel={label} />
      <span className="tw:text-sm tw:text-ink-soft">{label}</span>
    </span>
  );
}
