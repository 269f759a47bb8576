/*
 * Shows how one ad network stands with the brand and offers to connect or reconnect it. The
 * network's descriptor gives the name, the kind of authorization and the settings it requires,
 * while the account, if there is one, gives the status, the last sync and the last error.
 * Connecting is handed to the parent through onConnect; editing the targeting is kept here, in a
 * dialog that the card opens itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import type { AdNetworkAccount, AdNetworkDescriptor } from "../ads-records";
import { ACCOUNT_COLORS } from "../statuses";
import { AccountTargetingEditor } from "./AccountTargetingEditor";

interface Props {
  brandId: string;
  descriptor: AdNetworkDescriptor;
  /**
   * Left out where the brand has no account on this network; the card then shows a hint on how to
   * connect.
   */
  account?: AdNetworkAccount;
  isConnecting: boolean;
  isDisabled: boolean;
  onConnect: () => void;
}

export function NetworkCard({ brandId, descriptor, account, isConnecting, isDisabled, onConnect }: Props) {
  const { t } = useTranslation("ads", { keyPrefix: "accounts" });
  const format = useFormat();
  const [isEditing, setEditing] = useState(false);
  const { displayName: network, authType, accountSettings } = descriptor;
  // A missing account gets a status of its own, so the dot's colour and the label can be looked up
  // by one key in both cases.
  const status = account?.status ?? "not_connected";
  // Targeting is offered where the account is connected and the network requires both settings. A
  // network that requires just language_constant gets neither the edit button nor the note that
  // targeting is unset. Since "connected" can only come from an account, a true value here implies
  // that one exists.
  const isTargeted =
    status === "connected" &&
    ["geo_target_constants", "language_constant"].every((key) => accountSettings.required.includes(key));

  // The editor is mounted only while it is open, so each opening starts it afresh from the account
  // as it is then.
  return (
    <Card
      title={network}
      aria-label={network}
      className="tw:flex tw:flex-col"
      contentClassName="tw:flex tw:grow tw:flex-col tw:gap-3"
      rightAction={
        <span className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          <StatusDot color={ACCOUNT_COLORS[status]} />
          {t(`status.${status}`)}
        </span>
      }
    >
      {account ? (
        <div>
          <p className="tw:font-medium">{account.name}</p>
          {account.lastSyncedAt && (
            <p className="tw:text-sm tw:text-ink-soft">
              {t("lastSynced", { time: format.moment(account.lastSyncedAt) })}
            </p>
          )}
          {isTargeted && !account.settings.geoTargetConstants.length && (
            <p className="tw:text-sm tw:text-ink-soft">{t("targeting.unset")}</p>
          )}
        </div>
      ) : (
        <p className="tw:text-ink-soft">{t(authType === "oauth" ? "oauthHint" : "notConnectedHint", { network })}</p>
      )}
      {status === "error" && (
        <Callout role="alert" iconName="warning">
          <p>{t("connectionLost")}</p>
          {account?.lastError && <p>{account.lastError}</p>}
        </Callout>
      )}
      <div className="tw:mt-auto tw:flex tw:flex-wrap tw:gap-2">
        <Button
          variant={account ? "tertiary" : "primary"}
          fitContent
          disabled={isConnecting || isDisabled}
          onClick={onConnect}
        >
          {t(isConnecting ? "redirecting" : account ? "reconnect" : "connect")}
        </Button>
        {isTargeted && (
          <Button variant="tertiary" fitContent onClick={() => setEditing(true)}>
            {t("targeting.edit")}
          </Button>
        )}
      </div>
      {isEditing && account && (
        <AccountTargetingEditor brandId={brandId} account={account} onClose={() => setEditing(false)} />
      )}
    </Card>
  );
}
