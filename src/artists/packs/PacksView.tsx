/*
 * Shows the packs of the current event to those who may manage them, and a locked notice to
 * everybody else. The list comes from one query, while two separate pieces of state decide what
 * lies over it: the id of the opened pack and the pack being edited. A click on a row sets the
 * first, and the drawer it opens can set the second. When the editor has made a new pack, it hands
 * back the id, so that the drawer opens on what was just made.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { RowCard } from "@/kit/layout/RowCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { packsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { PackDrawer } from "./PackDrawer";
import { PackEditor } from "./PackEditor";
import { packsQuery, type DocumentPack } from "./packs";

/** What each kind of contact gets, with their own details in it. */
export function PacksView() {
  const { t, audienceLabel } = useDocumentPackLabels();
  const { eventId, canManage } = useWorkspace();
  // Without the right to manage, the query stays off, so the list isn't asked for at all.
  const packs = useQuery({ ...packsQuery(eventId), enabled: canManage });
  const opened = useOpenRecord("pack");
  // Undefined means no editor, "new" an empty one, and a pack the editor filled with it. "new" is
  // turned into undefined before it reaches `PackEditor`.
  const [edited, setEdited] = useState<DocumentPack | "new">();
  const { anchors } = packsWalkthrough;
  // Waits for the data, as the list and the button it points at aren't drawn before that.
  useWalkthrough(packsWalkthrough, { enabled: canManage && !!packs.data });

  // One element for two places: the header takes it only when there is at least one pack, and the
  // empty state shows it otherwise, so its walkthrough anchor isn't on the page twice.
  const makeButton = (
    <Button data-walkthrough={anchors.make} startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {t("actions.make")}
    </Button>
  );
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId={anchors.header}
      actions={canManage && !!packs.data?.length && makeButton}
    >
      {!canManage ? (
        <EmptyState iconName="lock" title={t("noAccess.title")} description={t("noAccess.body")} />
      ) : (
        <LoadState
          of={packs}
          failedTitle={t("errors.loadTitle")}
          empty={
            <EmptyState
              iconName="folder-open-outline"
              title={t("empty.title")}
              description={t("empty.body")}
              actions={makeButton}
            />
          }
        >
          {(rows) => (
            <div data-walkthrough={anchors.list} className="tw:flex tw:flex-col tw:gap-2">
              {rows.map((pack) => (
                <RowCard
                  key={pack.id}
                  title={pack.name}
                  badge={<Badge size="small" text={audienceLabel(pack.audience)} />}
                  onOpen={() => opened.open(pack.id)}
                >
                  {t("list.parts", { count: pack.itemCount })} · {t("list.withLink", { count: pack.peopleWithLink })}
                </RowCard>
              ))}
            </div>
          )}
        </LoadState>
      )}
      {canManage && opened.id && (
        <PackDrawer key={opened.id} packId={opened.id} onEdit={setEdited} onClose={opened.close} />
      )}
      {edited && (
        <PackEditor
          pack={edited === "new" ? undefined : edited}
          onMade={({ id }) => opened.open(id)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
