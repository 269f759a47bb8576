import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { DocumentsView } from "./DocumentsView";
import { PacksView } from "../packs/PacksView";
import { useDocumentPackLabels } from "../useDocumentPackLabels";

/** The event's files, and the packs that are made of them. The demonstration, which sends nothing, has no packs. */
export function DocumentsSection() {
  const { t } = useDocumentPackLabels();
  const { t: documents } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { isLive } = useWorkspace();
  if (!isLive) return <DocumentsView />;
  return (
    <DashboardSectionShell
      title={documents("title")}
      tabsLabel={t("view.label")}
      tabsParameter="view"
      tabs={[
        { value: "files", label: t("view.files"), content: <DocumentsView /> },
        { value: "packs", label: t("view.packs"), content: <PacksView /> },
      ]}
    />
  );
}
