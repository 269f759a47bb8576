/*
 * Shows the ad networks of the open brand as cards and connects accounts to them. A network of
 * type "oauth" sends the user to an outside consent page, and the others open a dialog. On return,
 * `onReturn` reads the outcome from the answer, tells it in a toast, and reads the accounts again
 * or opens the picker for a Meta account. `Networks` holds the state of all this and is mounted
 * only once the networks are loaded, so it can rely on their descriptors.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { showToast } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import { adsAccountsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { AdNetworkDescriptor } from "../ads-records";
import { accountOn, adsPath, useAdNetworkAccounts, useAdNetworks } from "../ads-service";
import { MetaAdAccountPicker } from "./MetaAdAccountPicker";
import { NetworkCard } from "./NetworkCard";
import { NetworkConnectDialog } from "./NetworkConnectDialog";
import { PlatformPixelCard } from "./PlatformPixelCard";

const Authorization = record({ authorizeUrl: text });
/**
 * Only these results lead to a toast with their tone; another value, such as "choose_account",
 * passes through the loop in silence.
 */
const RESULT_TONES = new Map([
  ["connected", "success"],
  ["declined", "warning"],
  ["error", "error"],
] as const);

export function AdAccountsPage() {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  const networks = useAdNetworks(brandId);
  useWalkthrough(adsAccountsWalkthrough, { enabled: !!networks.data });
  // `Networks` is keyed by the brand, so switching brands mounts it afresh and an open dialog or
  // selection isn't carried over to the next brand.
  return (
    <DashboardSectionShell
      title={t("accounts.title")}
      subtitle={t("accounts.subtitle")}
      walkthroughId="ads-accounts-intro"
    >
      <LoadState of={networks} failedTitle={t("errors.loadFailedTitle")}>
        {(descriptors) => <Networks key={brandId} brandId={brandId} descriptors={descriptors} />}
      </LoadState>
    </DashboardSectionShell>
  );
}

function Networks({ brandId, descriptors }: { brandId: string; descriptors: AdNetworkDescriptor[] }) {
  const { t } = useTranslation("ads");
  const accounts = useAdNetworkAccounts(brandId);
  // Serves both ways of connecting: it opens the dialog for a network without oauth, and marks the
  // busy card for one with it.
  const [connecting, setConnecting] = useState<AdNetworkDescriptor>();
  // Comes from the outside page's answer and opens the account picker for as long as it is set.
  const [selection, setSelection] = useState<string>();

  const consent = useOutsideConsent({
    address: async (network: string) =>
      readAnswer(Authorization, await apiClient.post(adsPath(brandId, `networks/${network}/authorize`), {}))
        .authorizeUrl,
    failure: t("connect.startFailed"),
    returns: [...descriptors.map(({ network }) => network), "meta", "meta_selection"],
    // For the answer `{ meta: "connected" }`, the descriptor of "meta" gives its display name, the
    // toast is a success, and the accounts are read again. Networks that the answer doesn't
    // mention are skipped.
    onReturn(answer) {
      for (const { network, displayName } of descriptors)
        for (const [result, tone] of RESULT_TONES)
          if (answer[network] === result)
            showToast(t(`accounts.oauthResult.${result}`, { network: displayName }), tone);
      if (Object.values(answer).includes("connected")) void accounts.refetch();
      // Here the consent went through but an account is still to be chosen. Without a
      // `meta_selection` the picker has nothing to work with, so an error is shown instead.
      if (answer.meta !== "choose_account") return;
      if (answer.meta_selection) setSelection(answer.meta_selection);
      else showToast(t("picker.returnBroken"), "error");
    },
  });

  // The descriptor is stored before leaving, since a card shows as connecting only if it is the
  // stored one and the consent is under way.
  function connect(descriptor: AdNetworkDescriptor): void {
    setConnecting(descriptor);
    if (descriptor.authType === "oauth") consent.leave(descriptor.network);
  }

  // While the user is being sent away, all oauth cards are disabled so that no second consent
  // starts; the others stay usable. The picker may open before the accounts have loaded, and then
  // gets no connected id.
  return (
    <>
      <LoadState of={accounts} isEmpty={() => false} failedTitle={t("picker.errorTitle")}>
        {(connected) => (
          <div
            className="tw:grid tw:grid-cols-1 tw:gap-4 tw:md:grid-cols-2 tw:xl:grid-cols-3"
            data-walkthrough="ads-accounts-networks"
          >
            {descriptors.map((descriptor) => (
              <NetworkCard
                key={descriptor.network}
                brandId={brandId}
                descriptor={descriptor}
                account={accountOn(connected, descriptor.network)}
                isConnecting={consent.isLeaving && connecting?.network === descriptor.network}
                isDisabled={consent.isLeaving && descriptor.authType === "oauth"}
                onConnect={() => connect(descriptor)}
              />
            ))}
          </div>
        )}
      </LoadState>
      <PlatformPixelCard brandId={brandId} />
      {connecting && connecting.authType !== "oauth" && (
        <NetworkConnectDialog brandId={brandId} network={connecting} onClose={() => setConnecting(undefined)} />
      )}
      {selection && (
        <MetaAdAccountPicker
          brandId={brandId}
          selection={selection}
          connectedId={accountOn(accounts.data ?? [], "meta")?.externalAccountId}
          onClose={() => setSelection(undefined)}
        />
      )}
    </>
  );
}
