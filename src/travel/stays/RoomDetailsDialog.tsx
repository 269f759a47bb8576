/*
 * Edits what the hotel is told about one guest's room: type, number of rooms and notes. The guest
 * is flattened into form values, and the version among them travels with the draft and is put back
 * on the guest at save. Before that, `now` reads the guest again so that FormDialog can set
 * others' changes beside the user's. Dates are not edited here.
 */
import { useTranslation } from "react-i18next";
import { artists as artistList } from "@/artists/artists";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { labelled } from "@/kit/values/labelled";
import { useCollection } from "@/workspace/useCollection";
import type { RoomDetails, RoomingGuest } from "./rooming-list";

/**
 * Translation keys, not stored values. A button writes the translated word into the text field, so
 * what is saved is in the user's language, and the user can still type something else.
 */
const ROOM_TYPES = ["single", "double", "twin", "suite"] as const;

interface RoomDetailsDialogProps {
  guest: RoomingGuest;
  /** The guest as others have left them. */
  readAgain: () => Promise<RoomingGuest | undefined>;
  /** `guest` is as the user saw them when they last chose between two versions. */
  onSave: (guest: RoomingGuest, details: RoomDetails) => Promise<unknown>;
  onClose: () => void;
}

/**
 * Used for both the opening values and the re-read ones, so the two sides have the same shape when
 * compared. Missing texts become "" for the inputs, while `rooms` is passed on as it is.
 */
const valuesOf = ({ roomType, rooms, hotelNotes, detailsVersion }: RoomingGuest) => ({
  roomType: roomType ?? "",
  rooms,
  hotelNotes: hotelNotes ?? "",
  version: detailsVersion,
});

export function RoomDetailsDialog({ guest, readAgain, onSave, onClose }: RoomDetailsDialogProps) {
  const { t } = useTranslation("eventManagement");
  // The kind is checked as well as the id, since only performers are looked up among the artists.
  // For other guests, or an artist not in the rows, `act` is undefined and the notes field shows
  // its general hint.
  const act = useCollection(artistList).rows.find(({ id }) => guest.guestKind === "performer" && id === guest.guestId);
  const wishes = act?.accommodationRequirements;
  return (
    <FormDialog
      size="sm"
      title={t("roomingList.form.title", { name: guest.name })}
      draftPlace={`room/${guest.guestKind}/${guest.guestId}`}
      initialValues={valuesOf(guest)}
      // They have no version before they are first saved.
      now={async () => valuesOf((await readAgain()) ?? guest)}
      onSubmit={(values) => onSave({ ...guest, detailsVersion: values.version }, values)}
      onClose={onClose}
    >
      {({ set }) => (
        <>
          <div className="tw:flex tw:flex-col tw:gap-2">
            <TextField
              name="roomType"
              label={t("roomingList.form.roomType")}
              hint={t("roomingList.form.roomTypeHint")}
            />
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {ROOM_TYPES.map((type) => (
                <Button
                  key={type}
                  size="sm"
                  variant="tertiary"
                  onClick={() => set("roomType", t(`roomingList.roomTypes.${type}`))}
                >
                  {t(`roomingList.roomTypes.${type}`)}
                </Button>
              ))}
            </div>
          </div>
          <NumberField name="rooms" label={t("roomingList.form.rooms")} max={99} />
          <TextAreaField
            name="hotelNotes"
            label={t("roomingList.form.notes")}
            hint={wishes ? labelled(t("artists.form.stayWishes"), wishes) : t("roomingList.form.notesHint")}
          />
          <p className="tw:text-sm tw:text-ink-soft">{t("roomingList.form.datesElsewhere")}</p>
        </>
      )}
    </FormDialog>
  );
}
