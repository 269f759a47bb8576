/*
 * Lets the user create, edit and deploy an event's NFT contract and follow its broadcasts. The
 * contract query drives the page: undefined data means not loaded, null means that the event has
 * no contract yet. Saving and deploying both refresh the contract's path, while `Broadcasts` polls
 * the pending interactions on its own and refreshes the contract when they end. Deploying is
 * possible only once the form has no unsaved changes.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { queryClient } from "@/kernel/cache/query-client";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { contractPath, contractQuery, contractValuesOf, deployEventContract } from "./contract";
import { interactionsQuery, saveContract, type NftContractFormValues } from "./contract";
import { ContractFields } from "./ContractFields";
import { NftBroadcastingStatuses } from "./NftBroadcastingStatuses";

/**
 * Decides two things that must agree: in these statuses the deploy button is offered, and the
 * contract's fixed fields are still open for editing.
 */
const DEPLOYABLE = ["not-ready", "failed"];

function Broadcasts({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  // The same test steers the polling and the refresh below. Before the first answer `data` is an
  // empty object, which counts as not busy.
  const isBusy = (pending: object) => Object.keys(pending).length > 0;
  const { data = {}, hasTimedOut, keepWaiting } = usePolledQuery(interactionsQuery(eventId), { isBusy, every: 3000 });
  // The effect does its refresh in the cleanup function. It therefore runs when this value goes
  // from true to false, and also when the component unmounts or the event changes during a
  // broadcast.
  const isBroadcasting = isBusy(data);
  // The end of a broadcast changes the contract's status.
  useEffect(
    () => (isBroadcasting ? () => void refresh({ path: contractPath(eventId) }) : undefined),
    [isBroadcasting, eventId],
  );
  return (
    <NftBroadcastingStatuses statuses={data}>
      {hasTimedOut && (
        <Callout iconName="info">
          <p>{t("slow")}</p>
          <Button variant="tertiary" size="xs" fitContent onClick={keepWaiting}>
            {t("checkAgain")}
          </Button>
        </Callout>
      )}
    </NftBroadcastingStatuses>
  );
}

export function NftPage() {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  const { id: eventId } = useOpenEvent();
  const contract = useQuery(contractQuery(eventId));
  // Stands in both while loading and for a missing contract. The badge is drawn only when the data
  // is no longer undefined, so a contract that is still loading isn't shown as missing.
  const status = contract.data?.status ?? "not-exist";
  const refreshes = { path: contractPath(eventId) };

  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", NftContractFormValues>, attempt) {
      // The server takes the whole contract, so the changes go onto its copy of this moment.
      const now = await queryClient.fetchQuery({ ...contractQuery(eventId), staleTime: 0 });
      // Whether to create or update is decided by the copy just fetched, not by what the page
      // loaded: if a colleague has created the contract meanwhile, this becomes an update. Without
      // a contract, `contractValuesOf` supplies the defaults as the base.
      return saveContract(eventId, !now, layOver(contractValuesOf(now), saved, values), attempt);
    },
    refreshes,
    // A write that succeeds can still bring problems. Each gets its own notice, with a general
    // text for an empty one, and the success message appears only when the list is empty.
    onSuccess: (problems) => problems.forEach((problem) => notifyError(problem || t("saveFailed"))),
    success: (problems) => (problems.length ? undefined : t("saved")),
  });
  const deploy = useWrite({
    // The `void` parameter lets `deploy.start()` be called without an argument.
    write: (_: void, attempt) => deployEventContract(eventId, attempt),
    refreshes,
    confirm: { title: t("deployTitle"), message: t("deployMessage"), confirmLabel: t("deploy") },
    success: t("deployStarted"),
  });

  // When a save returns problems, `onSubmit` calls `keepEditing`. The fields are locked only for
  // an existing contract whose status isn't in `DEPLOYABLE`, so the form for a new one is fully
  // open.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      width="focused"
      back={{ to: `/event/${eventId}/settings`, label: t("back") }}
      badge={contract.data !== undefined && <StatusBadge status={status} texts="events:nft.status" />}
    >
      {contract.data && <Broadcasts eventId={eventId} />}
      <LoadState of={contract}>
        {(saved) => (
          <Form
            draftPlace={contractPath(eventId)}
            initialValues={contractValuesOf(saved)}
            onSubmit={async (values, { saved: before, keepEditing }) =>
              (await save({ values, saved: before })).length && keepEditing()
            }
          >
            {({ isDirty }) => (
              <>
                {DEPLOYABLE.includes(status) && (
                  <Callout iconName="info">
                    <p>{t(isDirty ? "saveFirst" : "readyToDeploy")}</p>
                    <Button size="sm" fitContent disabled={isDirty} onClick={() => deploy.start()}>
                      {t("deploy")}
                    </Button>
                  </Callout>
                )}
                <ContractFields isLocked={!!saved && !DEPLOYABLE.includes(status)} />
                <SaveBar saveLabel={saved ? undefined : t("create")} />
              </>
            )}
          </Form>
        )}
      </LoadState>
      {deploy.dialog}
    </DashboardSectionShell>
  );
}
