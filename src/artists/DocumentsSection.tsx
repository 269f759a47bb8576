import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { useWorkspace } from "@/workspace/useWorkspace";
import { DocumentsView } from "./documents/DocumentsView";
import { PacksView } from "./packs/PacksView";
import { useDocumentPackLabels } from "./useDocumentPackLabels";

/** The event's files, and the packs that are made of them. The demonstration, which sends nothing, has no packs. */
export function DocumentsSection() {
  const { t } = useDocumentPackLabels();
  const { isLive } = useWorkspace();
  const views = (["files", "packs"] as const).map((value) => ({ value, label: t(`view.${value}`) }));
  const [view, setView] = useAddressTab(views, undefined, "view");
  const tabs = isLive && (
    <TabsGroup variant="sections" aria-label={t("view.label")} tabs={views} selectedValue={view} onChange={setView} />
  );
  return isLive && view === "packs" ? <PacksView views={tabs} /> : <DocumentsView views={tabs} />;
}
