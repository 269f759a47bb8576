/*
 * Lists an event's desk links and runs what can be done with them: making, editing, renewing and
 * stopping. One state holds the task whose dialog is open, and another holds the link just made,
 * whose address is then shown. The forms and a renewal all hand their result to that second state,
 * so the address dialog opens the same way for each. The caller can narrow the list to certain
 * desks and replace its texts.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useColumn } from "@/kernel/lists/columns";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { desksWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useCollection } from "@/workspace/useCollection";
import { deskLinks, useDeskLinkActions, type DeskLink, type DeskLinkMade } from "./desk-links";
import { DeskLinkAddressModal } from "./DeskLinkAddressModal";
import { LINK_KINDS } from "./desk-kinds";
import { DeskKindCards } from "./links/DeskKindCards";
import { DeskLinkForm } from "./links/DeskLinkForm";
import { useDesksLabels } from "./useDesksLabels";

/**
 * The key that is present tells the task, which is why the dialogs test with "in". A make task
 * holding undefined is still a task: a new link with no kind chosen yet.
 */
type Task = { make: string | undefined } | { edit: DeskLink } | { stop: DeskLink };

interface DeskLinksListProps {
  eventId: string;
  /** Only the links of these desks. */
  kinds?: string[];
  /** The form for a new link of this kind opens at once. */
  startKind?: string;
  /** In place of the list's own. */
  texts?: Partial<Record<"title" | "make" | "emptyTitle" | "emptyBody", string>>;
  /** With it the desks themselves stand above their links. */
  onOpenDesk?: (kind: string) => void;
}

/** The links by which people without an account work a desk. */
export function DeskLinksList({ eventId, kinds, startKind, texts = {}, onOpenDesk }: DeskLinksListProps) {
  const { t, kindLabel } = useDesksLabels();
  const links = useCollection(deskLinks);
  const { renew, revoke } = useDeskLinkActions(eventId);
  const column = useColumn<DeskLink>();
  // The start kind is read on the first render only, so changing the prop later does not open the
  // form.
  const [task, setTask] = useState<Task | undefined>(startKind ? { make: startKind } : undefined);
  // Kept apart from the task, so that the address can stay on show after the form closes, and a
  // renewal can show one without any task.
  const [made, setMade] = useState<DeskLinkMade>();
  const stop = () => setTask(undefined);
  // A renewal that succeeds opens the address dialog. One that is rejected leaves the state as it
  // was, and the empty handler keeps the rejection from going unhandled.
  const renewed = (link: Parameters<typeof renew>[0]) => void renew(link).then(setMade, () => {});
  // Only the data is replaced, so the loading and failure state of the collection still reaches
  // LoadState. Data not yet loaded stays undefined rather than turning into an empty list. Leaving
  // out kinds shows all links, whereas an empty array shows none.
  const shown = { ...links, data: links.data?.filter(({ deskKind }) => !kinds || kinds.includes(deskKind)) };
  // Used in the card's header when there are rows and in the empty state when there are none. It
  // clears any kind chosen before, unlike the share action of the desk cards, which starts the
  // form with a kind.
  const make = (
    <Button
      startIcon={<Icon name="plus" />}
      data-walkthrough={desksWalkthrough.anchors.newLink}
      onClick={() => setTask({ make: undefined })}
    >
      {texts.make ?? t("actions.newLink")}
    </Button>
  );
  // The forms differ in the kinds they offer: a new link is limited to the caller's kinds, while
  // an edit offers all of LINK_KINDS. The edited link is looked up in the unfiltered data through
  // currentOf, not taken as it was when the menu was clicked. The address dialog depends on no
  // task, and it renews only a link that has an id.
  return (
    <>
      {onOpenDesk && <DeskKindCards onOpen={onOpenDesk} onShare={(kind) => setTask({ make: kind })} />}
      <Card title={texts.title ?? t("links.title")} rightAction={!!shown.data?.length && make}>
        <LoadState
          of={shown}
          empty={
            <EmptyState
              iconName="link"
              title={texts.emptyTitle ?? t("links.emptyTitle")}
              description={texts.emptyBody ?? t("links.emptyBody")}
              actions={make}
            />
          }
        >
          {(rows) => (
            <DataTable
              aria-label={texts.title ?? t("links.title")}
              data={rows}
              getRowId={({ id }) => id}
              columns={[
                {
                  key: "name",
                  title: t("links.name"),
                  sortable: true,
                  width: "minmax(220px, 3fr)",
                  render: ({ name, deskKind, servicePoint }) => (
                    <NotedCell notes={[kindLabel(deskKind), servicePoint]}>
                      <span className="tw:font-medium tw:text-ink">{name}</span>
                    </NotedCell>
                  ),
                },
                column.moment("expiresAt", t("form.until")),
                column.moment("lastUsedAt", t("links.lastUsed")),
                {
                  key: "state",
                  title: t("links.state"),
                  sortable: true,
                  isMobileSummary: true,
                  render: ({ state }) => <StatusBadge status={state} texts="eventDesks:states" />,
                },
              ]}
              rowMenu={(link) => [
                link.state === "active" && { label: t("actions.edit"), onClick: () => setTask({ edit: link }) },
                { label: t("links.renew"), onClick: () => renewed(link) },
                link.state === "active" && {
                  label: t("links.stop"),
                  variant: "danger",
                  // Only opens the dialog; nothing is revoked until it is confirmed. The reason
                  // may be left out and holds up to 500 characters. Editing and stopping are
                  // offered for active links alone, renewing for a link in any state.
                  onClick: () => setTask({ stop: link }),
                },
              ]}
            />
          )}
        </LoadState>
      </Card>
      {task && "make" in task && (
        <DeskLinkForm kinds={kinds ?? LINK_KINDS} startKind={task.make} onMade={setMade} onClose={stop} />
      )}
      {task && "edit" in task && (
        <DeskLinkForm link={currentOf(links.data, task.edit)} kinds={LINK_KINDS} onMade={setMade} onClose={stop} />
      )}
      {task && "stop" in task && (
        <ReasonDialog
          tone="danger"
          title={t("links.stopTitle", { name: task.stop.name })}
          body={t("links.stopBody")}
          label={t("links.stopReason")}
          required={false}
          maxLength={500}
          confirmLabel={t("links.stop")}
          onConfirm={(reason) => revoke({ link: task.stop, reason })}
          onClose={stop}
        />
      )}
      <DeskLinkAddressModal
        made={made}
        onClose={() => setMade(undefined)}
        onRenew={({ link: { id, name } }) => id && renewed({ id, name })}
      />
      {renew.dialog}
    </>
  );
}
