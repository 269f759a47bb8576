/*
 * Opens a download dialog from the address. It keeps no open state of its own: `file` in the
 * address opens it, and closing takes the parameters out again. The list's runs are fetched just
 * to find the file's date, so the download button doesn't wait for them.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { ExportDate } from "@/kernel/downloads/ExportBanner";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { parseUtc } from "@/kit/values/parse-utc";
import { regularListsQuery, type RegularList } from "./regular-lists/regular-lists";
import { useExportDownload } from "./regular-lists/useExportDownload";

/**
 * Where the e-mail about a regular list leads: `?file=` names the made file, and `list` its kind. The e-mail may be days
 * old, so the dialog says from when the file is.
 */
export function ExportDownloadFromLink({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventManagement");
  const [search, setSearch] = useSearchParams();
  const runId = search.get("file");
  const kind = search.get("list") as RegularList | null;
  // "rota" only fills the argument when the address has no `list`; the query is disabled then, so
  // nothing is fetched for it.
  const lists = useQuery({ ...regularListsQuery(eventId, kind ?? "rota"), enabled: !!runId && !!kind });
  // Undefined until the runs are there, or when the file isn't among them; the date then gets
  // null.
  const made = lists.data?.runs.find(({ id }) => id === runId)?.createdAt;

  // Works on a copy and deletes just its own two parameters, so that others in the address stay.
  // `replace` keeps the dialog's address out of the history, so going back doesn't open it again.
  function close() {
    const next = new URLSearchParams(search);
    next.delete("file");
    next.delete("list");
    setSearch(next, { replace: true });
  }
  const download = useExportDownload(eventId, close);

  return (
    <BaseModal
      isOpen={!!runId}
      size="sm"
      title={t("scheduledExports.linkTitle")}
      onClose={close}
      actions={
        <>
          <Button variant="tertiary" onClick={close}>
            {t("logistics.done")}
          </Button>
          <Button
            startIcon={<Icon name="download" size={16} />}
            isLoading={download.isPending}
            onClick={() => runId && download.start(runId)}
          >
            {t("scheduledExports.download")}
          </Button>
        </>
      }
    >
      <p>{t("scheduledExports.linkBody")}</p>
      <ExportDate startedAt={made ? parseUtc(made).getTime() : null} />
    </BaseModal>
  );
}
