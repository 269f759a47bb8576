/*
 * Shows one form for adding a space and for editing one; whether `space` is passed decides the
 * title, the starting values and the request. An existing space is reduced by `draftOf` to the
 * fields the form sends, and a new one starts from `emptySpace`. On submit `useVenueWrite` sends
 * the draft as a PATCH to that space or as a POST to the collection.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { apiClient } from "@/kernel/api/api-client";
import { Button } from "@/kit/actions/Button";
import { ColorField, NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { toServerBody } from "@/workspace/collection";
import { VenueSpace } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";

/**
 * A capacity of 0 becomes null, so the field starts out blank instead of showing "0". `version`
 * has no field in the form but is kept in the draft, so that an edit sends back the version it
 * began with.
 */
const draftOf = ({ name, kind, capacity, colour, version }: VenueSpace) => ({
  name,
  kind,
  capacity: capacity || null,
  colour,
  version,
});
/**
 * Partial because a new space has no `version` yet.
 */
type SpaceDraft = Partial<ReturnType<typeof draftOf>>;

const emptySpace: SpaceDraft = { name: "", kind: "", capacity: null, colour: "" };

export function SpaceDialog({ space, onClose }: { space?: VenueSpace; onClose: () => void }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "spaces" });
  const { path } = useVenueWork();
  const save = useVenueWrite({
    write(draft: SpaceDraft, attempt) {
      // Spaces around the name are cut off only here, so typing isn't disturbed.
      const body = toServerBody({ ...draft, name: draft.name?.trim() });
      return space
        ? apiClient.patch(`${path}/spaces/${space.id}`, body, attempt)
        : apiClient.post(`${path}/spaces`, body, attempt);
    },
    success: t("saved"),
  });
  // Only an existing space has a `draftPlace`, as it is built from the id. `valuesOf` parses a
  // copy as a `VenueSpace` and passes it through `draftOf`, which gives it the same shape as the
  // initial values, including null for a capacity of 0.
  return (
    <VenueFormDialog
      title={t(space ? "editTitle" : "addTitle")}
      draftPlace={space && `venue-space/${space.id}`}
      initialValues={space ? draftOf(space) : emptySpace}
      valuesOf={(copy): SpaceDraft => draftOf(parse(VenueSpace, copy))}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <TextField
            name="name"
            label={t("fields.name")}
            hint={t("fields.nameHint")}
            required={t("errors.name")}
            isFirst
          />
          <TextField name="kind" label={t("fields.kind")} hint={t("fields.kindHint")} />
          <NumberField name="capacity" label={t("fields.capacity")} />
          <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-2">
            <ColorField name="colour" label={t("fields.colour")} />
            {values.colour && (
              <Button variant="ghost" onClick={() => set("colour", "")}>
                {t("fields.clearColour")}
              </Button>
            )}
          </div>
        </>
      )}
    </VenueFormDialog>
  );
}
