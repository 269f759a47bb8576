/*
 * Gives the page its button for the export dialog and its notices about exports. Both work on the
 * same export state: the notice merely sets it to open, and the dialog itself is rendered next to
 * the button, so the button has to be on the page for the notice to lead anywhere.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { TransactionExportDialog, type ExportProps } from "./TransactionExportDialog";

/**
 * The dialog is mounted only while open, so its local state starts afresh each time.
 */
export function TransactionExportButton({ of, scope }: ExportProps) {
  const { t } = useTranslation("brandSales");
  return (
    <>
      <Button
        variant="tertiary"
        startIcon={<Icon name="download" />}
        data-walkthrough={brandSalesWalkthrough.anchors.export}
        onClick={() => of.setOpen(true)}
      >
        {t("export.open")}
      </Button>
      {of.isOpen && <TransactionExportDialog of={of} scope={scope} />}
    </>
  );
}

/** On the page: what was wrong with a link to an export, and how the followed one stands. */
export function ExportNotices({ of: { link, file, isAllowed, setOpen } }: Pick<ExportProps, "of">) {
  // A running export gets no onDismiss, so its notice stays until the run ends. The link problem
  // is shown even to those who aren't allowed to export.
  const { t } = useTranslation("brandSales", { keyPrefix: "export" });
  return (
    <>
      {link.problem && (
        <Callout role="alert" iconName="warning" onDismiss={link.dismissProblem}>
          {t(`problem.${link.problem}`)}
        </Callout>
      )}
      {isAllowed && file.task && (
        <Callout role="status" onDismiss={file.isRunning ? undefined : file.dismiss}>
          {t(`status.${file.task.status}`)}
          <Button variant="tertiary" size="sm" onClick={() => setOpen(true)}>
            {t("status.open")}
          </Button>
        </Callout>
      )}
    </>
  );
}
