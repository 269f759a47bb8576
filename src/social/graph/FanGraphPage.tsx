/*
 * Shows the fan graph of one social account, or what stands in its way. The page picks the account
 * from those with the `socialGraph` capability, guided by the address, and hands it to
 * `AccountGraph`. That reads the account's analyses, and the stage of the first one decides
 * between a card that waits, an offer to start or try again, and the tabs with the results.
 * Starting an analysis refreshes the graph's path, and polling goes on while the first analysis
 * runs.
 */
import { useTranslation } from "react-i18next";
import { Link, useSearchParams } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { Spinner } from "@/kit/status/Spinner";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { readPositiveIdParam } from "../frame/focused-item";
import { analysesQuery, graphPath, stageOf, type GraphAnalysis } from "./friend-groups";
import { filterAccountsByCapabilities, useSocialAccounts, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { SocialLayout } from "../frame/SocialLayout";
import { FanNetworkMap } from "./FanNetworkMap";
import { GroupGrid } from "./GroupGrid";
import { Influencers } from "./Influencers";

export function FanGraphPage() {
  const { t } = useTranslation("socialGraph");
  const brandId = useOpenBrand().id;
  const accounts = useSocialAccounts(brandId);
  const [address, setAddress] = useSearchParams();
  const able = filterAccountsByCapabilities(accounts.data ?? [], ["socialGraph"]);
  const named = readPositiveIdParam(address, "account_id");
  // Read so that it can be written back: `setAddress` replaces all parameters, and a change of
  // account would otherwise lose the tab.
  const tab = address.get("tab");
  // An id that is missing or belongs to no able account gives way to the first able one. With none
  // able this is undefined and `isEmpty` holds, which is what lets the content below write
  // `account!`.
  const account = able.find(({ id }) => id === named) ?? able[0];
  return (
    <SocialLayout section="graph" subtitle={t("subtitle")}>
      <LoadState
        of={accounts}
        isEmpty={() => !account}
        empty={
          <EmptyState
            iconName="link"
            title={t("noAccounts.title")}
            description={t("noAccounts.description")}
            actions={
              <Button as={Link} to={`/brand/${brandId}/social/accounts`}>
                {t("noAccounts.connect")}
              </Button>
            }
          />
        }
      >
        {() => (
          <>
            {able.length > 1 && (
              <SocialAccountSelector
                className="tw:max-w-96"
                accounts={able}
                value={account!.id}
                onChange={(id) => setAddress({ account_id: String(id), ...(tab && { tab }) }, { replace: true })}
              />
            )}
            <AccountGraph key={account!.id} brandId={brandId} account={account!} />
          </>
        )}
      </LoadState>
    </SocialLayout>
  );
}

/**
 * Older analyses don't count: one still running further down the list wouldn't keep the polling
 * going.
 */
const isRunning = (analyses: readonly GraphAnalysis[]) => stageOf(analyses[0]) === "running";

/**
 * The page gives this the account's id as key, so another account mounts it anew and no pending
 * start or timed-out wait carries over.
 */
function AccountGraph({ brandId, account }: { brandId: string; account: SocialAccount }) {
  const { t } = useTranslation("socialGraph");
  const analyses = usePolledQuery(analysesQuery(brandId, account.id), {
    isBusy: isRunning,
    every: 3000,
    limit: 600_000,
  });
  // The refresh names the whole graph path and not just `/analyses`, since the influencers and the
  // network are requested beneath it too.
  const start = useWrite({
    write: (_: void, attempt) => apiClient.post(`${graphPath(brandId)}/analyses`, { account_id: account.id }, attempt),
    refreshes: { path: graphPath(brandId) },
    failure: t("startFailed"),
  });
  // Gives false for an account that isn't active, which React draws as nothing. So starting,
  // retrying and running again all lose their button together.
  const startButton = (label: string) =>
    account.status === "active" && (
      <Button variant="tertiary" data-confirms isLoading={start.isPending} onClick={() => start.start()}>
        {label}
      </Button>
    );
  // Never empty for `LoadState`: a list without analyses goes on to the stages below, where the
  // user is offered a start.
  return (
    <LoadState of={analyses} failedTitle={t("loadFailed")} isEmpty={() => false}>
      {(found) => {
        const stage = stageOf(found[0]);
        if (stage === "running")
          return <RunningCard latest={found[0]!} isStillAsking={!analyses.hasTimedOut} onAsk={analyses.keepWaiting} />;
        if (stage !== "ready") {
          // By now the stage is neither running nor ready, and whatever isn't "none" gets the
          // texts of a failure.
          const key = stage === "none" ? "start" : "failed";
          return (
            <EmptyState
              iconName={stage === "none" ? "users" : "error-circle"}
              title={t(`${key}.title`)}
              description={t(`${key}.description`)}
              actions={startButton(t(stage === "none" ? "start.cta" : "failed.retry"))}
            />
          );
        }
        // Influencers and map are asked for by account, while the groups belong to one analysis
        // and take its id.
        const own = { brandId, accountId: account.id };
        return (
          <>
            <PageTabs
              label={t("tabs.label")}
              tabs={[
                {
                  value: "groups",
                  label: t("tabs.groups"),
                  content: <GroupGrid brandId={brandId} analysisId={found[0]!.id} />,
                },
                { value: "influencers", label: t("tabs.influencers"), content: <Influencers {...own} /> },
                { value: "map", label: t("tabs.map"), content: <FanNetworkMap {...own} /> },
              ]}
            />
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:text-sm tw:text-ink-soft">
              {t("again.note")}
              {startButton(t("again.cta"))}
            </div>
          </>
        );
      }}
    </LoadState>
  );
}

interface RunningCardProps {
  latest: GraphAnalysis;
  /**
   * False once the polling has timed out. Only then does the card show its button, and `onAsk`
   * resumes the wait.
   */
  isStillAsking: boolean;
  onAsk: () => void;
}

function RunningCard({ latest, isStillAsking, onAsk }: RunningCardProps) {
  const { t, i18n } = useTranslation("socialGraph", { keyPrefix: "running" });
  const { t: common } = useTranslation();
  const phase = latest.status === "running" && latest.phase && `phases.${latest.phase}`;
  // A phase without a text of its own falls back to the general description instead of showing its
  // key. `exists` knows nothing of the `keyPrefix` above, so the key is spelled out in full: the
  // phase "x" is looked up as `socialGraph:running.phases.x`.
  const isKnown = !!phase && i18n.exists(`socialGraph:running.${phase}`);
  return (
    <EmptyState
      title={
        <span className="tw:inline-flex tw:items-center tw:gap-2">
          <Spinner />
          {t("title")}
        </span>
      }
      description={t(isKnown ? phase : "description")}
      actions={
        !isStillAsking && (
          <Button variant="tertiary" onClick={onAsk}>
            {common("refresh")}
          </Button>
        )
      }
    />
  );
}
