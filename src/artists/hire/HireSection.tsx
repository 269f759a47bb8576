/*
 * Loads the hire lists of the event and holds together the page around them: the list tabs, the
 * header actions and the dialogs. One query feeds all of it, and a single set of `choices` and
 * `mutations` is shared by the panel and the dialogs. `HireListPanel` shows the chosen list and
 * reports a line to edit back through `setEdited`, which opens the same form as the add button.
 * The content and its dialogs are inside `LoadState`, since they need the loaded data.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { notifySuccess } from "@/kernel/store/notices";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { hireListsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useHireListsFormat } from "../useHireListsFormat";
import { CopyActNeedsModal } from "./CopyActNeedsModal";
import { HIRE_LISTS, hireListsQuery, type HireLine } from "./hire";
import { HireLineForm } from "./HireLineForm";
import { HireListPanel } from "./HireListPanel";
import { HirePackagesDialog } from "./HirePackagesDialog";
import { HireSettingsModal } from "./HireSettingsModal";
import { useHireActs } from "./useHireActs";
import { useHireListsActions } from "./useHireListsActions";

/** Everything that is hired or bought for the event, in three lists. */
export function HireSection() {
  const { t, listLabel } = useHireListsFormat();
  const { eventId, canManage } = useWorkspace();
  // Keyed by the event alone, so changing the tab reuses the same data. It also brings the
  // suppliers, packages, settings and currency that the dialogs need.
  const lists = useQuery(hireListsQuery(eventId));
  const choices = useHireActs();
  // Created once here and handed down, so that the parts of the page see the same pending state
  // and use the same confirmation dialogs.
  const mutations = useHireListsActions(eventId);
  const tabs = HIRE_LISTS.map((value) => ({ value, label: listLabel(value) }));
  // Falls back to "production" when the hook yields no value. The "view" key matches the one that
  // links in the panel's summary use to return to a list.
  const [list = "production", setList] = useAddressTab(tabs, undefined, "view");
  // The line to edit, or "new" for one to add; the form looks the line up in the current data
  // through `currentOf`.
  const [edited, setEdited] = useState<HireLine | "new">();
  // One value for all three, so opening one of these dialogs replaces another.
  const [dialog, setDialog] = useState<"packages" | "copy" | "settings">();
  // Waits for the data because the tabs that carry the `suppliers` anchor are rendered inside
  // `LoadState` and cannot exist earlier.
  useWalkthrough(hireListsWalkthrough, { enabled: !!lists.data });
  const close = () => setDialog(undefined);

  // Keying the panel by `list` remounts it on a change of tab, which drops a count, merge or
  // printout begun in the other list. Packages get the lines of all lists, as their items can go
  // to any of them, whereas copying needs stays within the shown list. Removed lines are left out
  // of both.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId={hireListsWalkthrough.anchors.header}
      secondaryActions={[
        canManage && { label: t("packages.title"), onClick: () => setDialog("packages") },
        canManage && { label: t("packages.copyTitle"), onClick: () => setDialog("copy") },
        canManage && {
          label: t("actions.sync"),
          isLoading: mutations.sync.isPending,
          // The notice appears only after a successful sync. The empty second handler takes a
          // rejection, which would otherwise surface as an unhandled one.
          onClick: () =>
            mutations.sync().then(
              () => notifySuccess(t("toasts.synced")),
              () => {},
            ),
        },
        canManage && { label: t("settings.title"), onClick: () => setDialog("settings") },
      ]}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("add.title")}
          </Button>
        )
      }
    >
      <TabsGroup
        variant="sections"
        aria-label={t("title")}
        tabs={tabs}
        selectedValue={list}
        onChange={setList}
        data-walkthrough={hireListsWalkthrough.anchors.views}
      />
      <LoadState of={lists}>
        {(data) => (
          <>
            <HireListPanel key={list} {...{ list, choices, mutations }} lists={data} onEdit={setEdited} />
            {edited && (
              <HireLineForm
                {...{ list, mutations }}
                line={currentOf(data.lines, edited)}
                suppliers={data.suppliers}
                days={choices.days}
                currency={data.currency}
                onClose={() => setEdited(undefined)}
              />
            )}
            {dialog === "packages" && (
              <HirePackagesDialog
                {...{ list, mutations }}
                acts={choices.acts}
                lines={data.lines.filter(({ removed }) => !removed)}
                packages={data.packages}
                onClose={close}
              />
            )}
            {dialog === "copy" && (
              <CopyActNeedsModal
                acts={choices.acts}
                lines={data.lines.filter((line) => line.list === list && !line.removed)}
                onCopy={(from, to) => mutations.copyAct({ list, from, to })}
                onClose={close}
              />
            )}
            {dialog === "settings" && (
              <HireSettingsModal
                settings={data.settings}
                onSave={({ version, ...input }) =>
                  mutations.saveSettings({ settings: { ...data.settings, version }, input })
                }
                onClose={close}
              />
            )}
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
