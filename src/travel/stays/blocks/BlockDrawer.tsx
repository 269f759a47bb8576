/*
 * Shows one hotel block in a drawer and offers what can be done to it in its present status.
 * BlockDrawer draws the details and opens a dialog for changing rooms or closing; release, reopen
 * and remove bring their own dialogs with the actions. Stays lists who has the block's rooms and,
 * for those who may change it, the hotel's other guests. All changes go through `actions` from the
 * parent, which also supplies the block.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { roomingListQuery } from "../rooming-list";
import { roomsDraft, roomsInput } from "./block-draft";
import { BlockContact } from "./BlockContact";
import { BlockFill } from "./HotelBlockCards";
import { isForBuyers, type BlockStay, type HotelBlock, type useHotelBlockActions } from "./hotel-blocks";
import { RoomsPerNightInput } from "./RoomsPerNightInput";
import { useHotelBlockFormat } from "./useHotelBlockFormat";

interface BlockDrawerProps {
  block: HotelBlock;
  /**
   * Handed in and not created here, so the parent and the drawer work with the same action state
   * and dialogs. The drawer renders the `dialog` of release, reopen and remove; `start` would
   * otherwise have nowhere to show one.
   */
  actions: ReturnType<typeof useHotelBlockActions>;
  onEdit: () => void;
  onClose: () => void;
}

/** A block with its nights, who has its rooms, and what was done to it. */
export function BlockDrawer({ block, actions, onEdit, onClose }: BlockDrawerProps) {
  const { t, blockName, nights, day, historyLine, when } = useHotelBlockFormat();
  const { canManage } = useWorkspace();
  // One value for both dialogs, so they can't be open together. The rooms dialog saves with the
  // version held in its form values and not with `block.version`, so a block that is renewed while
  // the dialog is open doesn't pass for the one the user was editing.
  const [asked, ask] = useState<"rooms" | "close">();
  const { status, contactName, contactEmail, contactPhone, rateNote, notes, closedReason } = block;
  // Decides more than the badge: a closed block can be reopened but not have its rooms changed,
  // and its guests can be neither linked nor unlinked. Editing and removing stay possible in
  // either case.
  const isClosed = status === "closed";
  const dismiss = () => ask(undefined);
  return (
    <Drawer
      open
      isBodyTabStop
      title={blockName(block)}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        canManage && (
          <>
            <SecondaryActions
              actions={[
                !isClosed && { label: t("actions.changeRooms"), onClick: () => ask("rooms") },
                status === "open" &&
                  block.roomNights.left > 0 && {
                    label: t("actions.release"),
                    // Offered only while the block is open and has room nights left; with `left`
                    // at 0 there is nothing to release.
                    onClick: () => actions.release.start(block),
                  },
                isClosed
                  ? { label: t("actions.reopen"), onClick: () => actions.reopen.start(block) }
                  : { label: t("actions.close"), onClick: () => ask("close") },
                {
                  label: t("actions.remove"),
                  variant: "danger",
                  // The drawer closes only once the removal has gone through, since its block is
                  // then gone. A rejection is swallowed here, which leaves the drawer open and
                  // avoids an unhandled promise.
                  onClick: () => void actions.remove(block).then(onClose, () => {}),
                },
              ]}
            />
            <Button variant="tertiary" onClick={onEdit}>
              {t("actions.edit")}
            </Button>
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventHotelBlocks:status" exceptions={{ open: "success" }} />
        {nights(block)}
      </div>
      {isClosed && closedReason && <p className="tw:-mt-3 tw:text-ink-soft">{closedReason}</p>}
      <BlockFill block={block} />
      {(contactName ?? contactEmail ?? contactPhone) && (
        <Part title={t("drawer.contact")}>
          <BlockContact block={block} />
        </Part>
      )}
      {(rateNote ?? notes) && (
        <DefinitionList>
          {rateNote && <DefinitionItem label={t("form.rateNote")}>{rateNote}</DefinitionItem>}
          {notes && <DefinitionItem label={t("form.notes")}>{notes}</DefinitionItem>}
        </DefinitionList>
      )}
      <Part title={t("drawer.nights")}>
        <DefinitionList layout="rows">
          {block.byNight.map(({ night, held, pickedUp }) => (
            <DefinitionItem key={night} label={day(night)}>
              {t("drawer.night", { booked: pickedUp, held })}
            </DefinitionItem>
          ))}
        </DefinitionList>
      </Part>
      <Stays block={block} link={actions.linkStay} mayLink={canManage && !isClosed} />
      {block.history.length > 0 && (
        <Part title={t("drawer.history")}>
          <Timeline>
            {block.history.map((entry, place) => (
              <TimelineItem
                key={place}
                spacing="compact"
                title={historyLine(entry)}
                timestamp={when(entry.createdAt)}
              />
            ))}
          </Timeline>
        </Part>
      )}
      {asked === "rooms" && (
        <FormDialog
          size="sm"
          title={t("rooms.title")}
          submitLabel={t("rooms.save")}
          draftPlace={`block-rooms/${block.id}`}
          initialValues={{ ...roomsDraft(block), version: block.version }}
          undivided={[["each", "varies"]]}
          onSubmit={({ version, ...rooms }) =>
            actions.changeRooms({ block: { ...block, version }, rooms: roomsInput(rooms, block.nights) })
          }
          onClose={dismiss}
        >
          <RoomsPerNightInput nights={block.nights} />
        </FormDialog>
      )}
      {asked === "close" && (
        <ReasonDialog
          title={t("close.title")}
          body={t(isForBuyers(block) ? "close.buyersBody" : "close.body")}
          confirmLabel={t("actions.close")}
          onConfirm={(reason) => actions.close({ block, reason })}
          onClose={dismiss}
        />
      )}
      {actions.release.dialog}
      {actions.reopen.dialog}
      {actions.remove.dialog}
    </Drawer>
  );
}

interface StaysProps {
  block: HotelBlock;
  /**
   * The same action links and unlinks; the `blockId` it is started with tells which.
   */
  link: ReturnType<typeof useHotelBlockActions>["linkStay"];
  /**
   * May be true for a block without a hotel; Stays adds that condition itself.
   */
  mayLink: boolean;
}

/** Who has the block's rooms; and who stays at the same hotel without one. */
function Stays({ block, link, mayLink }: StaysProps) {
  const { t, day } = useHotelBlockFormat();
  const { eventId } = useWorkspace();
  // May be missing, when the block isn't tied to one of the event's accommodations.
  const hotelId = block.accommodationId;
  // Without a hotel there is no rooming list to pick guests from, so linking and unlinking are
  // both withheld. It governs the row buttons, the query and the second list alike.
  const mayChange = mayLink && !!hotelId;
  // `enabled` keeps the query from running when nothing may be changed, so the "" that satisfies
  // the type is never fetched. While loading or after a failed first load the list is empty, and
  // the part for other guests simply doesn't appear.
  const guests = useQuery({ ...roomingListQuery(eventId, hotelId ?? ""), enabled: mayChange }).data ?? [];
  // Brings rooming guests into the shape of the block's own stays, so one function can draw both
  // lists. The key must be built just as the keys in `block.stays` are, kind first and then id, or
  // a guest who already has a room would show up in both lists. A guest with no number of rooms
  // counts as 1.
  const others = guests
    .map((guest): BlockStay => ({
      stayKey: `${guest.guestKind}-${guest.guestId}`,
      name: guest.name,
      checkIn: guest.arrivalDate,
      checkOut: guest.departureDate,
      rooms: guest.rooms ?? 1,
    }))
    .filter(({ stayKey }) => !block.stays.some((stay) => stay.stayKey === stayKey));

  // `blockId` is where a press of the button sends the guest, and it sets the wording too: null
  // takes them out of the block, an id puts them in. The buttons in both lists are disabled while
  // one change is under way, so a second can't start on top of it. Dates appear only when both are
  // known.
  const listOf = (stays: BlockStay[], blockId: string | null) => (
    <RecordList>
      {stays.map(({ stayKey, name, checkIn, checkOut }) => (
        <RecordRow
          key={stayKey}
          title={name}
          notes={checkIn && checkOut && t("card.range", { from: day(checkIn), to: day(checkOut) })}
        >
          {mayChange && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              disabled={link.isPending}
              aria-label={labelled(t(blockId ? "stays.link" : "stays.unlink"), name)}
              onClick={() => link.start({ stayKey, blockId })}
            >
              {t(blockId ? "stays.link" : "stays.unlink")}
            </Button>
          )}
        </RecordRow>
      ))}
    </RecordList>
  );
  // The block's own guests are listed for everybody, with null so that their buttons unlink. The
  // others get the block's id so that theirs link.
  return (
    <>
      <Part title={t("stays.title")}>
        {block.stays.length ? listOf(block.stays, null) : <p className="tw:text-ink-soft">{t("stays.empty")}</p>}
      </Part>
      {mayChange && others.length > 0 && <Part title={t("stays.others")}>{listOf(others, block.id)}</Part>}
    </>
  );
}
