/*
 * Lists the event's Q&A boards and opens everything that can be done with one: editing, sharing,
 * presenting and deleting. A single polled query delivers all boards together with their questions
 * and polls. The list keeps track of which board is being edited, shared or presented, while each
 * card only reports clicks and opens or closes its own board. Dialogs look their board up in the
 * latest data, so they follow along as it is read again.
 */
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { listQuery } from "@/kernel/cache/queries";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { useStayingRows } from "@/kernel/lists/useStaying";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { copyAndTell } from "@/kit/actions/copy-text";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { QrCode } from "@/kit/display/QrCode";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { toSafeAddress } from "@/kit/values/web-address";
import { sessions as sessionList } from "@/artists/sessions";
import { useCollection } from "@/workspace/useCollection";
import { networkingWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useNetworkingLabels } from "../useNetworkingLabels";
import { QaBoard, qaBoardsPath } from "./networking";
import { PresenterView } from "./PresenterView";
import { QaPolls } from "./QaPolls";
import { QaQuestions } from "./QaQuestions";
import { useQaBoardActions } from "./useNetworkingActions";

/**
 * Questions and polls come inside the record of their board, so the query names all three kinds
 * and not the board alone.
 */
const boardsQuery = (eventId: string) => ({
  ...listQuery({ path: qaBoardsPath(eventId), of: QaBoard }),
  meta: { follows: ["qa_board", "qa_question", "qa_poll"] },
});

interface QaBoardsProps {
  eventId: string;
  canManage: boolean;
}

/** The event's Q&As, each with its questions and polls. They are read again all the time while one is open. */
export function QaBoards({ eventId, canManage }: QaBoardsProps) {
  const { t } = useNetworkingLabels();
  const boards = useStayingRows(
    usePolledQuery(boardsQuery(eventId), {
      // One open board is enough to count as busy, because all boards are read by the same query.
      // Without any board, some gives false.
      isBusy: (all) => all.some(({ status }) => status === "open"),
      every: 5000,
      thenEvery: 15_000,
    }),
  );
  // One action serves the whole list. A card only starts it, and its dialog is rendered once at
  // the end, outside the cards.
  const { remove } = useQaBoardActions(eventId);
  // Undefined keeps the form closed, "new" opens it empty, and a board opens it for that board.
  const [edited, setEdited] = useState<QaBoard | "new">();
  // Only the id is kept for sharing and presenting, not the record. The presenter view thus gets
  // new votes and polls with each reading, where a kept record would stay as it was when clicked.
  const [sharedId, setSharedId] = useState<string>();
  const [presentedId, setPresentedId] = useState<string>();
  // Gives undefined before the boards have loaded, without an id, and when the board is gone from
  // the list. In that last case its link dialog or presenter view disappears by itself.
  const named = (id: string | undefined) => boards.data?.find((board) => board.id === id);
  const [shared, presented] = [named(sharedId), named(presentedId)];
  return (
    <div className="tw:flex tw:flex-col tw:gap-5" data-walkthrough={networkingWalkthrough.anchors.qa}>
      {canManage && (
        <Button className="tw:self-end" startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
          {t("qa.add")}
        </Button>
      )}
      <LoadState
        of={boards}
        empty={
          <EmptyState iconName="chat-bubble" title={t("qa.emptyTitle")} description={canManage && t("qa.emptyBody")} />
        }
      >
        {(all) =>
          all.map((board) => (
            <Board
              key={board.id}
              {...{ eventId, canManage, board }}
              onShare={() => setSharedId(board.id)}
              onPresent={() => setPresentedId(board.id)}
              onEdit={() => setEdited(board)}
              onDelete={() => remove.start(board)}
            />
          ))
        }
      </LoadState>
      {edited && (
        <BoardForm eventId={eventId} board={currentOf(boards.data, edited)} onClose={() => setEdited(undefined)} />
      )}
      {shared && <QaBoardLinkDialog board={shared} onClose={() => setSharedId(undefined)} />}
      {presented && (
        <PresenterView {...{ eventId, canManage }} board={presented} onClose={() => setPresentedId(undefined)} />
      )}
      {remove.dialog}
    </div>
  );
}

/**
 * The callbacks are bound to this card's board by the list, which holds the dialogs. So there is
 * one dialog of each kind for the list and not one for each card.
 */
interface BoardProps extends QaBoardsProps {
  board: QaBoard;
  onShare: () => void;
  onPresent: () => void;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * Sharing and presenting are open to everyone who sees the card; opening, closing, editing and
 * deleting need canManage.
 */
function Board({ eventId, canManage, board, onShare, onPresent, onEdit, onDelete }: BoardProps) {
  const { t } = useNetworkingLabels();
  const { move } = useQaBoardActions(eventId);
  const { title, status } = board;
  // Decides what the main button does. An open board gets "close"; every other one gets the move
  // "open", worded as opening again if it was closed before.
  const isOpen = status === "open";
  // The same button turns from opening to closing when the status changes, so a second click could
  // undo the first. It is disabled for as long as this hook answers true.
  const isResting = useIsResting(isOpen);
  return (
    <Card
      title={title}
      addition={<StatusBadge status={status} texts="eventNetworking:qa.status" exceptions={{ open: "success" }} />}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
      rightAction={
        canManage && (
          <RowMenu
            name={title}
            actions={[
              { label: t("actions.edit"), onClick: onEdit },
              { label: t("actions.delete"), variant: "danger", onClick: onDelete },
            ]}
          />
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {canManage && (
          <Button
            size="sm"
            variant={isOpen ? "tertiary" : "primary"}
            data-confirms
            isLoading={move.isPending}
            disabled={isResting}
            onClick={() => move.start({ board, move: isOpen ? "close" : "open" })}
          >
            {t(isOpen ? "qa.close" : status === "closed" ? "qa.reopen" : "qa.open")}
          </Button>
        )}
        <Button size="sm" variant="tertiary" startIcon={<Icon name="link" />} onClick={onShare}>
          {t("qa.share")}
        </Button>
        <Button size="sm" variant="tertiary" startIcon={<Icon name="presentation" />} onClick={onPresent}>
          {t("presenter.open")}
        </Button>
      </div>
      <QaQuestions {...{ eventId, canManage, board }} />
      <QaPolls {...{ eventId, canManage, board }} />
    </Card>
  );
}

/**
 * Adds a board or edits the given one. A new board starts out moderated, and its version of 0 is
 * not sent. Only an existing board has a place for drafts, named by its id so that drafts of
 * different boards do not mix.
 */
function BoardForm({ eventId, board, onClose }: { eventId: string; board?: QaBoard; onClose: () => void }) {
  const { t } = useNetworkingLabels();
  const { create, update } = useQaBoardActions(eventId);
  const sessions = useCollection(sessionList).rows;
  // Used both for the first values and for a copy that the form hands in, so the two have the same
  // shape. A board without a session gets an empty string, as the field holds text and not null.
  const valuesOf = ({ title, sessionId, isModerated, version }: QaBoard) => ({
    title,
    sessionId: sessionId ?? "",
    isModerated,
    version,
  });
  return (
    <FormDialog
      size="sm"
      title={board ? t("qa.editTitle", { title: board.title }) : t("qa.addTitle")}
      submitLabel={board ? t("actions.save") : t("qa.add")}
      draftPlace={board && `qa-board/${board.id}`}
      initialValues={board ? valuesOf(board) : { title: "", sessionId: "", isModerated: true, version: 0 }}
      valuesOf={(copy) => valuesOf(parse(QaBoard, copy))}
      onSubmit={({ version, ...values }) => {
        // The version is split off first, because it belongs to the board and not to the input.
        // The title loses the spaces around it.
        const input = { ...values, title: values.title.trim() };
        // The board from the list may have been read again while somebody was typing. The version
        // from the form replaces its own, so that the input is sent with the version its values
        // belong to.
        return board ? update({ board: { ...board, version }, input }) : create(input);
      }}
      onClose={onClose}
    >
      <TextField name="title" label={t("qa.name")} maxLength={120} required isFirst />
      <SelectField
        name="sessionId"
        label={t("qa.session")}
        isClearable
        options={sessions.map(({ id, title }) => ({ value: id, label: title }))}
      />
      <CheckboxField name="isModerated" label={t("qa.moderated")} />
    </FormDialog>
  );
}

/** The code and the address with which the audience comes in. */
function QaBoardLinkDialog({ board, onClose }: { board: QaBoard; onClose: () => void }) {
  const { t } = useNetworkingLabels();
  const { title, status } = board;
  // The code, the visible text and the copy button all use this one value, so they cannot lead to
  // different places.
  const url = toSafeAddress(board.url) ?? "";
  // The link can be shared before the board is open or after it has closed; a note below then says
  // that it is not open.
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("qa.link.title", { title })}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("actions.done")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:items-center tw:gap-4">
        <p>{t("qa.link.body")}</p>
        <QrCode value={url} size={220} ariaLabel={t("qa.link.qr", { title })} />
        <div className="tw:flex tw:w-full tw:items-center tw:gap-2">
          <span className="tw:min-w-0 tw:grow tw:truncate">{url}</span>
          <Button size="sm" variant="tertiary" onClick={() => void copyAndTell(url, t("qa.link.copied"))}>
            {t("qa.link.copy")}
          </Button>
        </div>
        {status !== "open" && <p className="tw:text-ink-soft">{t("qa.link.notOpen")}</p>}
      </div>
    </BaseModal>
  );
}
