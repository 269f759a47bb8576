/*
 * Shows a brand's audiences as a paged table and holds the actions on them: build, sync to a
 * mailing list, edit and delete. The table only reports clicks, and this page turns them into
 * writes or into the open dialog. Syncing and deleting ask first, through dialogs rendered at the
 * end of the page. After a write its paths are refreshed, and while an audience is being built the
 * list asks again by itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { SocialLayout } from "../frame/SocialLayout";
import { audiencesPath, audiencesQuery, audienceTotals, type SocialAudience } from "./audience";
import { AudienceDialog } from "./AudienceDialog";
import { AudiencesTable } from "./AudiencesTable";
import { useBuildAudience } from "./useBuildAudience";
import { ListTotals } from "../frame/ListTotals";

const POLL_MS = 4000;

export function AudiencesPage() {
  const { t } = useTranslation("socialAudiences");
  const brandId = useOpenBrand().id;
  const path = audiencesPath(brandId);
  const audiences = usePagedList(audiencesQuery(brandId), {
    // Asks every 4 seconds as long as one of the loaded rows is being built. Once none is, the
    // result is false and the polling ends.
    refetchInterval: (_, rows) => rows.some(({ status }) => status === "building") && POLL_MS,
  });
  const { data, isLoading, serverMode } = audiences.table;
  // Holds the row being edited, "new" for one to be created, or undefined while the dialog is
  // closed.
  const [edited, setEdited] = useState<SocialAudience | "new">();
  const build = useBuildAudience(brandId);
  const sync = useWrite({
    // The sync is posted without a body. It touches the brand's mailing lists as well, so both
    // paths are refreshed, or the lists would go on showing their state from before.
    write: ({ id }: SocialAudience, attempt) => apiClient.post(`${path}/${id}/sync`, undefined, attempt),
    refreshes: { path: [path, `brands/${brandId}/mailing-lists`] },
    success: t("toast.synced"),
    failure: t("toast.syncFailed"),
    // An audience without a mailing list id has not been synced yet, so the question has a wording
    // for the first time and another for a repeat.
    confirm: ({ name, mailingListId }) => ({
      title: t("syncConfirm.title"),
      message: t(mailingListId === null ? "syncConfirm.first" : "syncConfirm.again", { name }),
      confirmLabel: t("syncConfirm.confirm"),
    }),
  });
  const remove = useWrite({
    write: ({ id }: SocialAudience, attempt) => apiClient.delete(`${path}/${id}`, attempt),
    refreshes: { path },
    success: t("toast.deleted"),
    failure: t("toast.deleteFailed"),
    confirm: ({ name }) => ({
      title: t("deleteConfirm.title"),
      message: t("deleteConfirm.message", { name }),
      confirmLabel: t("deleteConfirm.confirm"),
      tone: "danger",
    }),
  });
  // One button for two places: the header shows it when there are audiences and the empty state
  // when there are none, so it isn't there twice.
  const create = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {t("create")}
    </Button>
  );
  // If a refresh fails while earlier rows are there, the alert stands above them and they stay
  // usable. The totals cover the loaded rows only, and `isAll` tells whether that is the whole
  // list: with 45 audiences and 20 on the page it is false.
  return (
    <SocialLayout section="audiences" subtitle={t("subtitle")} actions={!audiences.isEmpty && create}>
      {audiences.isError && audiences.data && <RefreshFailedAlert onRetry={audiences.refetch} />}
      <LoadState
        of={audiences}
        failedTitle={t("loadFailed")}
        isEmpty={() => audiences.isEmpty}
        empty={
          <EmptyState iconName="users" title={t("empty.title")} description={t("empty.description")} actions={create} />
        }
      >
        {() => (
          <>
            <ListTotals
              catalogue="socialAudiences"
              totals={audienceTotals(data)}
              isAll={serverMode.total <= data.length}
            />
            <AudiencesTable
              items={data}
              page={serverMode.page}
              perPage={serverMode.pageSize}
              total={serverMode.total}
              isLoading={isLoading}
              onPageChange={serverMode.onPageChange}
              onBuild={({ id }) => build.start(id)}
              onSync={sync.start}
              onEdit={setEdited}
              onDelete={remove.start}
            />
          </>
        )}
      </LoadState>
      {sync.dialog}
      {remove.dialog}
      {edited && (
        <AudienceDialog
          brandId={brandId}
          // A colleague's change reaches the form while it is untouched.
          audience={currentOf(data, edited)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </SocialLayout>
  );
}
