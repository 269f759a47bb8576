/*
 * Puts the providers a brand can connect next to the connections it has, matching the two lists by
 * provider key. Every provider gets a card, and each connected one also gets a settings card below
 * the grid. Connecting runs either through consent outside the app or through a dialog for an API
 * key, and this component holds the state of both. The connection list is polled while a
 * connection is pending, so the cards follow without a reload.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { ApiKeyConnectModal } from "./ApiKeyConnectModal";
import { CrmSyncCard } from "./CrmSyncCard";
import {
  connectionsQuery,
  isConnected,
  MarketingConnectionsApi,
  providersQuery,
  type MarketingProvider,
} from "./marketing-connections";
import { ProviderCard } from "./ProviderCard";
import { SyncSettingsCard } from "./SyncSettingsCard";

/**
 * Remembers which provider was chosen, because the consent hook only tells whether the user is
 * leaving, while the card and the failure text need to know for whom.
 */
function useStartMarketingOAuth(brandId: string) {
  const { t } = useTranslation("marketingPlatform");
  const [chosen, setChosen] = useState<MarketingProvider>();
  const { leave, isLeaving } = useOutsideConsent({
    address: ({ provider }: MarketingProvider) => MarketingConnectionsApi.startAuthorize(brandId, provider),
    failure: t("connect.oauthFailed", { provider: chosen?.displayName ?? "" }),
    returns: ["marketing_connection"],
    // Results other than "connected" and "declined" all end in the error toast. Declining is the
    // user's own decision and is shown as information.
    onReturn({ marketing_connection: result }) {
      if (result === "connected") showToast(t("oauthResult.connected"));
      else if (result === "declined") showToast(t("oauthResult.declined"), "info");
      else showToast(t("oauthResult.error"), "error");
    },
  });
  function startOAuth(provider: MarketingProvider) {
    setChosen(provider);
    leave(provider);
  }
  // Once leaving ends, no card is marked as connecting any more, but chosen stays set so that the
  // failure text can still name the provider.
  return { startOAuth, isStartingOAuth: isLeaving, oauthProvider: isLeaving ? chosen : undefined };
}

/** The tools that a brand can connect, and below them the settings of each connected one. */
export function MarketingTools({ brandId }: { brandId: string }) {
  const { t } = useTranslation("marketingPlatform");
  const providers = useQuery(providersQuery(brandId));
  // One pending row is enough to keep the whole list polling.
  const connections = usePolledQuery(connectionsQuery(brandId), {
    isBusy: (rows) => rows.some(({ status }) => status === "pending"),
  });
  const { startOAuth, isStartingOAuth, oauthProvider } = useStartMarketingOAuth(brandId);
  // Set while the API key dialog is open, and doubles as the provider it is for.
  const [keyProvider, setKeyProvider] = useState<MarketingProvider>();
  // Gives undefined both for a provider without a connection and while there is no connection
  // data.
  const connectionOf = ({ provider }: MarketingProvider) => connections.data?.find((one) => one.provider === provider);

  // Providers are held back until the connection query has settled, as cards drawn earlier would
  // offer "connect" for tools that are already connected. If that query fails, the cards do
  // appear, with an alert whose text depends on whether older rows are still there.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {connections.isError && (
        <RefreshFailedAlert
          message={t(connections.data ? "errors.connectionsRefreshFailed" : "errors.connectionsLoadFailed")}
          onRetry={connections.refetch}
        />
      )}
      <LoadState
        of={{ ...providers, data: connections.isPending ? undefined : providers.data }}
        failedTitle={t("errors.loadFailedTitle")}
        empty={<EmptyState iconName="link" title={t("empty.title")} description={t("empty.description")} />}
      >
        {(rows) => (
          <>
            <div
              className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(300px,100%),1fr))] tw:gap-4"
              data-walkthrough="marketing-platform-providers"
            >
              {rows.map((provider) => (
                <ProviderCard
                  key={provider.provider}
                  brandId={brandId}
                  provider={provider}
                  connection={connectionOf(provider)}
                  isConnecting={oauthProvider === provider}
                  isDisabled={isStartingOAuth}
                  onOAuth={() => startOAuth(provider)}
                  onKeyConnect={() => setKeyProvider(provider)}
                />
              ))}
            </div>
            {rows.map((provider) => {
              const connection = connectionOf(provider);
              // A connection that is pending, broken or ended may exist without being connected,
              // so finding a row isn't enough to show settings.
              if (!connection || !isConnected(connection)) return null;
              // Either the category or the capability makes a provider a CRM, and it then gets the
              // sync card in place of the general settings. Keying by connection id gives a
              // replaced connection a fresh card.
              return provider.category === "crm" || provider.capabilities.crm ? (
                <CrmSyncCard
                  key={connection.id}
                  brandId={brandId}
                  connectionId={connection.id}
                  providerName={provider.displayName}
                />
              ) : (
                <SyncSettingsCard key={connection.id} {...{ brandId, provider, connection }} />
              );
            })}
          </>
        )}
      </LoadState>
      {keyProvider && (
        <ApiKeyConnectModal brandId={brandId} provider={keyProvider} onClose={() => setKeyProvider(undefined)} />
      )}
    </div>
  );
}
