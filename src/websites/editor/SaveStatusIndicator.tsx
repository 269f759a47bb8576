/*
 * Shows the save status of a site as an icon with a text, and offers a retry after a failure that
 * can be retried. useSaveStatus supplies both the status and the retry; nothing is kept here.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { useSaveStatus } from "../saving/useSaveStatus";

/**
 * "idle" has no entry, as nothing is shown for it. A further status needs an entry here and a text
 * under saveStatus.
 */
const LOOKS: Record<"saving" | "saved" | "failed", { icon: IconName; className: string }> = {
  saving: { icon: "spinner", className: "tw:animate-spin tw:text-ink-faint" },
  saved: { icon: "check", className: "tw:text-positive" },
  failed: { icon: "warning", className: "tw:text-caution" },
};

/** Tells whether everything on the site is saved. */
export function SaveStatusIndicator({ siteId }: { siteId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { status, canRetry, retry } = useSaveStatus(siteId);
  const look = status === "idle" ? undefined : LOOKS[status];
  // A failure alone is not enough: where canRetry is false, the warning stands without a button.
  const offersRetry = status === "failed" && canRetry;
  // The output element stays mounted while idle, so that screen readers announce a status that
  // appears in it later. On narrow screens the retry button's icon replaces the warning icon.
  return (
    <div className="tw:flex tw:shrink-0 tw:items-center tw:text-sm tw:text-ink-soft tw:md:gap-2">
      <output aria-live="polite" className="tw:flex tw:items-center tw:gap-1.5">
        {look && status !== "idle" && (
          <>
            <Icon name={look.icon} size={16} className={cn(look.className, offersRetry && "tw:max-md:hidden")} />
            <span className="tw:max-lg:sr-only">{t(`saveStatus.${status}`)}</span>
          </>
        )}
      </output>
      {offersRetry && (
        <Button variant="tertiary" size="xs" data-confirms aria-label={t("tryAgain")} onClick={retry}>
          <span className="tw:max-md:hidden">{t("tryAgain")}</span>
          <Icon name="refresh" size={14} className="tw:md:hidden" />
        </Button>
      )}
    </div>
  );
}
