/*
 * Renders one card for the stages of opening an account. The kind selects the texts, while the
 * callbacks that are passed decide which buttons appear, so the caller has to pair the two
 * sensibly. Children go between the texts and the buttons.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { resolveClientName } from "@/kernel/client-name";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";

/**
 * Endings of translation keys, in the order in which the numbered list shows them.
 */
const NEXT_STEPS = ["check", "questions", "open"];

interface Props {
  /**
   * Also the first part of the translation keys: "paused" reads `paused.eyebrow`, `paused.title`
   * and `paused.description`. A new kind needs those three texts.
   */
  kind: "ownerNeeded" | "setup" | "waiting" | "checking" | "needsYou" | "paused";
  /**
   * Shows the refresh button as loading and disables it, so a second refresh can't be started from
   * it meanwhile.
   */
  refreshing?: boolean;
  onRefresh?: () => void;
  /**
   * Its label comes from the "waiting" texts whatever the kind is, just as that of
   * `onContinueSetup` comes from "setup".
   */
  onReviewDetails?: () => void;
  onContinueSetup?: () => void;
  children?: ReactNode;
}

/** Where the opening of an account stands. */
export function VaultStatusPanel({ kind, refreshing, onRefresh, onReviewDetails, onContinueSetup, children }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.vaultStatus" });
  // The refresh label lies outside the key prefix above, so it needs a second translator.
  const { t: tBanking } = useTranslation("banking");
  const clientName = resolveClientName();
  return (
    <Card data-walkthrough={vaultOverviewWalkthrough.anchors.account} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <div aria-live="polite">
        <p className="tw:text-xs tw:font-medium tw:text-ink-soft">{t(`${kind}.eyebrow`)}</p>
        <h2 className="tw:text-lg tw:font-semibold">{t(`${kind}.title`)}</h2>
        <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{t(`${kind}.description`, { clientName })}</p>
      </div>
      {kind === "checking" && (
        <div className="tw:text-sm">
          <h3 className="tw:text-sm tw:font-semibold">{t("checking.nextTitle")}</h3>
          <ol className="tw:mt-2 tw:list-decimal tw:space-y-1 tw:pl-5 tw:text-ink-soft">
            {NEXT_STEPS.map((step) => (
              <li key={step}>{t(`checking.next.${step}`, { clientName })}</li>
            ))}
          </ol>
        </div>
      )}
      {children}
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {onContinueSetup && <Button onClick={onContinueSetup}>{t("setup.continue")}</Button>}
        {onReviewDetails && <Button onClick={onReviewDetails}>{t("waiting.review")}</Button>}
        {onRefresh && (
          <Button variant="tertiary" isLoading={refreshing} disabled={refreshing} onClick={onRefresh}>
            {tBanking("common.buttonRefresh")}
          </Button>
        )}
      </div>
    </Card>
  );
}
