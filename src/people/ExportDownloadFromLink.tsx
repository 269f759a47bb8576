import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { useExportDownload } from "./regular-lists/useExportDownload";

/** Where the e-mail about a regular list leads: `?file=` names the made file. */
export function ExportDownloadFromLink({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventManagement");
  const [search, setSearch] = useSearchParams();
  const runId = search.get("file");

  function close() {
    const next = new URLSearchParams(search);
    next.delete("file");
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
      {t("scheduledExports.linkBody")}
    </BaseModal>
  );
}
