/*
 * Draws a card with a progress bar for each pending contract action that has a text here, followed
 * by whatever the caller passes as children.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { SettingsCard } from "../cards/SettingsCard";
import type { PendingInteractions } from "./contract";

/**
 * Keys are action names as found in `PendingInteractions`, values are text keys. Their order here
 * is the order of the bars.
 */
const ACTIONS = { deploy: "contractDeployment", "token-metadata-update": "tokenDetailsUpdate" };

/** What is still on its way to the chain. The bars are a sign of work, not a measure. */
export function NftBroadcastingStatuses({
  statuses,
  children,
}: {
  statuses: PendingInteractions;
  children?: ReactNode;
}) {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  // With nothing pending the children are hidden too. An action missing from `ACTIONS` still
  // brings up the card, but without a bar.
  if (!Object.keys(statuses).length) return null;
  return (
    <SettingsCard title={t("broadcasting")} subtitle={t("broadcastingNote")} icon="shared-node">
      {Object.entries(ACTIONS)
        .filter(([action]) => statuses[action])
        .map(([action, key]) => (
          <div key={action} className="tw:flex tw:flex-col tw:gap-1.5 tw:text-sm">
            {t(key)}
            <ProgressBar value={60} tone="warning" animated ariaLabel={t(key)} />
          </div>
        ))}
      {children}
    </SettingsCard>
  );
}
