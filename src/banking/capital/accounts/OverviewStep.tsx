/*
 * Renders the opening view of the accounts dialog: a provider picker, the destinations of the
 * picked provider and, per destination, the bank account in use. The picked provider decides which
 * destinations are read, and each row reads its own template review to learn the account and an
 * open rollout. No account is written here; buttons hand the row's data to `steps`, which opens
 * the next view. Rollouts kept in `openRollouts` fill in while a review is not there yet, and are
 * removed once the review says none is open.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { RecordSelect, type Named } from "../capital-fields";
import { openRollouts } from "../capital-recovery";
import { templateReviewQuery, useCapitalProviderDestinations, useCapitalProviders } from "../provider-service";
import type { AccountSteps, Target } from "./useAccountSteps";

interface Props {
  steps: AccountSteps;
  provider: Named | null;
  onChoose: (provider: Named) => void;
  onClose: () => void;
}

export function OverviewStep({ steps, provider: chosen, onChoose, onClose }: Props) {
  const { t } = useTranslation("banking");
  const [search, setSearch] = useState("");
  const providers = useCapitalProviders(steps.brandId, search);
  // The first provider comes from the list without a search, so typing in the picker does not
  // change the default. With the filtered list instead, a search for another name would swap the
  // destinations shown below.
  const first = useCapitalProviders(steps.brandId).data?.[0];
  const provider = chosen ?? first ?? null;
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("capitalProviderAccounts.title")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("common.buttonClose")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t("capitalProviderAccounts.intro")}</p>
        <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-2">
          <div className="tw:min-w-48 tw:flex-1">
            <RecordSelect
              ariaLabel={t("capitalRepayment.provider.label")}
              placeholder={t("capitalRepayment.provider.placeholder")}
              list={providers}
              value={provider}
              onChange={onChoose}
              onSearch={setSearch}
            />
          </div>
          <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => steps.go({ view: "provider" })}>
            {t("capitalProviderAccounts.newProvider")}
          </Button>
        </div>
        {provider && <Destinations steps={steps} provider={provider} />}
      </div>
    </BaseModal>
  );
}

function Destinations({ steps, provider }: { steps: AccountSteps; provider: Named }) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  const list = useCapitalProviderDestinations(steps.brandId, provider.id);
  // `isEmpty` always answers false, because an empty list must still show the routing warning, the
  // empty state and the button for a new destination.
  return (
    <LoadState of={list} isEmpty={() => false}>
      {(destinations) => (
        <>
          {!list.routingAvailable && <Callout iconName="warning">{t("routingUnavailable")}</Callout>}
          {destinations.length === 0 ? (
            <EmptyState iconName="bank" title={t("noDestinations")} description={t("noDestinationsBody")} />
          ) : (
            <RecordList isFramed aria-label={t("destinations")}>
              {destinations.map((destination) => (
                <DestinationRow key={destination.id} {...{ steps, provider, destination }} canManage={list.canManage} />
              ))}
            </RecordList>
          )}
          <ShowMoreButton of={list} />
          {list.canManage ? (
            <Button
              variant="tertiary"
              fitContent
              startIcon={<Icon name="plus" />}
              onClick={() => steps.go({ view: "destination", providerId: provider.id })}
            >
              {t("newDestination")}
            </Button>
          ) : (
            <Callout>{t("readOnly")}</Callout>
          )}
        </>
      )}
    </LoadState>
  );
}

type RowProps = Omit<Target, "review"> & { steps: AccountSteps; canManage: boolean };

function DestinationRow({ steps, provider, destination, canManage }: RowProps) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  const query = useQuery(templateReviewQuery(steps.brandId, provider.id, destination.id));
  const review = query.data;
  // The rollout remembered for this destination, if there is one; it covers the time before the
  // review has loaded.
  const keptId = openRollouts.all().find(({ destinationId }) => destinationId === destination.id)?.rolloutId;
  // `undefined` means there is no answer yet, so the kept id stands in; `null` is an answer and
  // wins. With 7 kept, no review gives 7, a review with 9 gives 9, and a review with `null` gives
  // no rollout button.
  const rolloutId = review?.openRolloutId === undefined ? keptId : review.openRolloutId;
  // While a read is running, a cached `null` may be older than a rollout just started, and acting
  // on it would drop a record still needed.
  const isMovedElsewhere = !query.isFetching && review?.openRolloutId === null;
  // Removal sits in an effect since it changes shared state and must not happen during render.
  useEffect(() => {
    if (keptId && isMovedElsewhere) openRollouts.remove(keptId);
  }, [keptId, isMovedElsewhere]);
  // Goes into the notes just when a review is there, or "no account" could not be told from "not
  // loaded".
  const account = review?.currentTemplateId ? `${t("maskedAccount")} ${review.accountEnding || "—"}` : t("noAccount");
  return (
    <RecordRow
      title={destination.displayName}
      notes={[destination.bankCountryCode, destination.accountCurrency, review && account]}
    >
      {query.isError && (
        <Button variant="tertiary" size="xs" onClick={() => void query.refetch()}>
          {t("loadAccountAgain")}
        </Button>
      )}
      {canManage && rolloutId && (
        <Button size="xs" onClick={() => steps.toRollout(rolloutId, provider, destination.id)}>
          {t("rolloutTitle")}
        </Button>
      )}
      {canManage && review && (
        <Button
          variant="tertiary"
          size="xs"
          onClick={() => steps.go({ view: "account", provider, destination, review })}
        >
          {t(review.currentTemplateId ? "replaceAccount" : "addAccount")}
        </Button>
      )}
    </RecordRow>
  );
}
