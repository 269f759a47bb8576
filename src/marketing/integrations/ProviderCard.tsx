/*
 * Draws one provider with its connection, and supplies the status badge and disconnect button that
 * other views reuse. The card keeps no state of its own: the parent passes in the connection and
 * the busy flags and decides what starting a connection does. Disconnecting is the exception, as
 * its button confirms, writes and refreshes the connection list by itself. That refresh is what
 * brings the changed connection back to the card.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { statusColors, StatusDot } from "@/kit/badges/StatusDot";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import {
  connectionsQuery,
  MarketingConnectionsApi,
  type ConnectionRef,
  type MarketingConnection,
  type MarketingProvider,
} from "./marketing-connections";

/**
 * The keys also define which statuses the badge accepts. Adding one takes a colour here and a text
 * under "status".
 */
const COLORS = {
  connected: statusColors.healthy,
  pending: statusColors.waiting,
  error: statusColors.attention,
  disconnected: statusColors.inert,
  not_connected: statusColors.inert,
};

/**
 * Leaving the status out means "not_connected", so callers can pass connection?.status without
 * checking for a connection first.
 */
export function ConnectionStatus({ status = "not_connected" }: { status?: keyof typeof COLORS }) {
  const { t } = useTranslation("marketingPlatform");
  // The dot's label already says the status, so the visible text is hidden from screen readers,
  // which would otherwise read it twice.
  return (
    <span className="tw:inline-flex tw:items-center tw:gap-1.5 tw:text-sm tw:whitespace-nowrap tw:text-ink-soft">
      <StatusDot color={COLORS[status]} ariaLabel={t(`status.${status}`)} />
      <span aria-hidden>{t(`status.${status}`)}</span>
    </span>
  );
}

export function DisconnectButton({
  provider,
  isOffRamp,
  ...ref
}: ConnectionRef & { provider: string; isOffRamp?: boolean }) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "disconnect" });
  // The write asks for confirmation first, and its dialog is rendered by this component, so
  // leaving disconnect.dialog out of the markup would leave nothing to confirm with. The refreshed
  // key belongs to the brand's whole connection list, which the off-ramp reads too.
  const disconnect = useWrite({
    write: (_: void, attempt) => MarketingConnectionsApi.disconnect(ref, attempt),
    refreshes: { queryKey: connectionsQuery(ref.brandId).queryKey },
    success: t("success"),
    failure: t("failed"),
    confirm: {
      title: t("title", { provider }),
      message: t(isOffRamp ? "offRampMessage" : "message"),
      confirmLabel: t("confirm"),
      tone: "danger",
    },
  });
  // The label names the provider because several of these buttons can stand on one page with the
  // same visible word.
  return (
    <>
      <Button
        variant="secondary"
        fitContent
        aria-label={t("ariaLabel", { provider })}
        onClick={() => disconnect.start()}
      >
        {t(disconnect.isPending ? "working" : "action")}
      </Button>
      {disconnect.dialog}
    </>
  );
}

interface ProviderCardProps {
  brandId: string;
  provider: MarketingProvider;
  /**
   * Absent when the brand has no connection to this provider, which differs from a connection
   * whose status is "disconnected".
   */
  connection?: MarketingConnection;
  /**
   * True for the one card whose consent is starting, which then says "redirecting".
   */
  isConnecting: boolean;
  /**
   * True for all cards while any consent is starting, so a second one can't be begun alongside it.
   */
  isDisabled: boolean;
  onOAuth: () => void;
  onKeyConnect: () => void;
}

export function ProviderCard({
  brandId,
  provider,
  connection,
  isConnecting,
  isDisabled,
  onOAuth,
  onKeyConnect,
}: ProviderCardProps) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "card" });
  const format = useFormat();
  const name = provider.displayName;
  const isOAuth = provider.authType === "oauth";
  // The CRM category comes before the kind of sign-in: a CRM that uses OAuth gets "crmHint", not
  // "oauthHint".
  const hint = provider.category === "crm" ? "crmHint" : isOAuth ? "oauthHint" : "keyHint";
  // Having a connection, whatever its status, turns "connect" into "reconnect" and adds the
  // disconnect button. The extra API key button is for OAuth providers that also accept a key. For
  // the rest, the main button already opens the key dialog.
  return (
    <Card
      title={name}
      aria-label={name}
      rightAction={<ConnectionStatus status={connection?.status} />}
      className="tw:flex tw:flex-col"
      contentClassName="tw:flex tw:grow tw:flex-col tw:gap-3"
    >
      {connection ? (
        <div>
          <p className="tw:font-medium tw:wrap-anywhere">{connection.name}</p>
          {connection.lastSyncedAt && (
            <p className="tw:text-sm tw:text-ink-soft">
              {t("lastSynced", { time: format.moment(connection.lastSyncedAt) })}
            </p>
          )}
        </div>
      ) : (
        <p className="tw:text-ink-soft">{t(hint, { provider: name })}</p>
      )}
      {connection?.status === "error" && (
        <Callout role="alert" iconName="error-circle">
          <p>{t("connectionProblem")}</p>
          {connection.lastError && <p>{connection.lastError}</p>}
        </Callout>
      )}
      <div className="tw:mt-auto tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <Button
          variant={connection ? "tertiary" : "primary"}
          fitContent
          disabled={isConnecting || isDisabled}
          onClick={isOAuth ? onOAuth : onKeyConnect}
        >
          {t(isConnecting ? "redirecting" : connection ? "reconnect" : "connect")}
        </Button>
        {connection && <DisconnectButton brandId={brandId} connectionId={connection.id} provider={name} />}
        {isOAuth && provider.capabilities.apiKey && (
          <Button variant="tertiary" size="xs" fitContent disabled={isConnecting || isDisabled} onClick={onKeyConnect}>
            {t("useApiKeyInstead")}
          </Button>
        )}
      </div>
    </Card>
  );
}
