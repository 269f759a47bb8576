/*
 * Lists what an action on a campaign did on each network, one row per result, with an icon, a
 * sentence and, where it failed, the message and an action from the caller. A failed pause whose
 * network still reports "active" also raises an alert above the list, since those ads go on
 * spending.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import type { AdDeploymentResult } from "../ads-records";

export interface CampaignActionOutcome {
  /**
   * Also the first part of the text keys: a failed pause reads its sentence from "pause.failed".
   */
  kind: "launch" | "pause" | "resume" | "creative" | "budget";
  outcomes: AdDeploymentResult[];
  /** Also lists the networks on which there was nothing to do. */
  showNoop?: boolean;
}

interface Props extends CampaignActionOutcome {
  getNetworkLabel: (network: string) => string;
  /**
   * Called for failed results only, so the caller decides what can be done about each.
   */
  renderAction: (failed: AdDeploymentResult) => ReactNode;
}

const ICONS = { ok: "check", queued: "upcoming", failed: "cross" } as const;

export function ActionResultList({ kind, outcomes, showNoop, getNetworkLabel, renderAction }: Props) {
  const { t } = useTranslation("ads", { keyPrefix: "actionResult" });
  // Networks where nothing had to change are hidden unless `showNoop` is set. If that leaves no
  // rows, nothing is drawn, not even the frame.
  const shown = outcomes.filter(({ transitionNoop }) => showNoop || !transitionNoop);
  if (!shown.length) return null;
  return (
    <output className="tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4">
      {kind === "pause" && shown.some(({ ok, status }) => !ok && status === "active") && (
        <Callout role="alert" iconName="warning">
          <strong>{t("stillSpendingTitle")}</strong>
          <p>{t("stillSpendingBody")}</p>
        </Callout>
      )}
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {shown.map((result) => {
          // `ok` is looked at first: a result that failed is "failed" even if its status says
          // "queued", and an accepted one is "queued" or "ok".
          const state = result.ok ? (result.status === "queued" ? "queued" : "ok") : "failed";
          return (
            <li
              key={result.network}
              className={cn("tw:flex tw:items-center tw:gap-2.5", !result.ok && "tw:text-danger")}
            >
              <Icon name={ICONS[state]} />
              <div className="tw:min-w-0 tw:grow">
                <p className={cn(!result.ok && kind === "pause" && "tw:font-semibold")}>
                  {t(`${kind}.${state}`, { network: getNetworkLabel(result.network) })}
                </p>
                {!result.ok && <p className="tw:text-sm tw:text-ink-soft">{result.message}</p>}
              </div>
              {!result.ok && renderAction(result)}
            </li>
          );
        })}
      </ul>
    </output>
  );
}
