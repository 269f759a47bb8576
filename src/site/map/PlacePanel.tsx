/*
 * Edits the details of one selected place on the map and removes it on request. The place is
 * turned into form values without nulls, and on submit the changed fields go to the save function
 * supplied by the parent. Removal first looks up which placement rules refer to the place, names
 * them in a confirmation, and reports back to the parent once the removal has succeeded. The form
 * also tells the parent whether it holds unsaved input.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { layOver } from "@/kernel/form/form-values";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { ColorField, NumberField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { sentences } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { SiteMapData, SiteMapItem } from "../site-map";
import { colourOf, siteMapIcons } from "../plan/site-map-icons";
import { SiteMapIconBadge } from "../SiteMapIconBadge";
import { sitePlanQueries } from "./site-plan";
import type { PlaceSaves } from "./usePlaceSaves";

interface PlacePanelProps {
  place: SiteMapItem;
  data: SiteMapData;
  saves: PlaceSaves;
  onUnsaved: (isUnsaved: boolean) => void;
  onClose: () => void;
  /**
   * Called after the removal has resolved; cancelling the confirmation or a failed removal doesn't
   * reach it.
   */
  onRemoved: () => void;
}

/** What the event team notes about the selected place. */
export function PlacePanel({ place, data, saves, onUnsaved, onClose, onRemoved }: PlacePanelProps) {
  const { t } = useTranslation("eventSiteMap");
  const format = useFormat();
  // The hook returns the question as a promise and its dialog as an element. That element has to
  // stay in the returned JSX, or the confirmation would have nowhere to appear.
  const { confirm, dialog } = useConfirm();
  // Falls back to an empty list until the rules have loaded, so a removal started before then is
  // confirmed without naming any rules.
  const { data: rules = [] } = useQuery(sitePlanQueries(useWorkspace().eventId).rules);
  const { name, icon, colour, itemType, quantity, notes, stageId, departmentId, isPublic } = place;
  // Replaces nulls with values the fields can hold: a missing stage becomes "", a missing icon
  // "other". The form is keyed by the place's id, so selecting another place mounts a new form
  // with that place's values instead of keeping what was typed for the former one.
  const values = {
    name,
    icon: icon ?? "other",
    colour: colourOf(place),
    itemType: itemType ?? "",
    quantity,
    notes: notes ?? "",
    stageId: stageId ?? "",
    departmentId: departmentId ?? "",
    isPublic,
  };
  // The leading option has the value "", the same that stands for a missing link in the form
  // values. It is therefore preselected for a place without a stage or department, and choosing it
  // takes an existing link away.
  const linkOptions = (records: SiteMapData["links"]["stages"]) => [
    { value: "", label: t("panel.none") },
    ...records.map((each) => ({ value: each.id, label: each.name })),
  ];

  async function remove(): Promise<void> {
    // Rules that refer to this place, either as their zone or among their items, quoted by their
    // text. For place 7, a rule with zoneId 7 and one with items 3 and 7 are both named, while one
    // with just item 3 is not.
    const ending = rules
      .filter(({ params }) => params.zoneId === place.id || params.items.includes(place.id))
      .map(({ text }) => t("common:quoted", { text }));
    // The message is put together from up to three parts. A place held by a trader gets a
    // different first sentence and one more about the trader; the part about rules appears if at
    // least one refers to the place. Conditions that don't hold pass false in place of a sentence.
    const isWanted = await confirm({
      title: t("panel.removeTitle", { name }),
      message: sentences(
        t(place.salesVendorId ? "panel.removeHeld" : "panel.removeBody"),
        !!place.salesVendorId && t("eventTraders:pitches.tell"),
        ending.length > 0 && t("panel.removeRules", { rules: format.and(ending) }),
      ),
      confirmLabel: t("actions.remove"),
      tone: "danger",
    });
    // The empty handler keeps a failed removal from becoming an unhandled rejection. In that case
    // onRemoved isn't called and the panel stays as it is.
    if (isWanted) await saves.removePlace(place).then(onRemoved, () => {});
  }

  return (
    <Card
      title={t("panel.title")}
      icon={<SiteMapIconBadge icon={icon} colour={colour} />}
      rightAction={
        <Button size="sm" variant="ghost" onClick={onClose}>
          {t("panel.close")}
        </Button>
      }
    >
      <Form
        key={place.id}
        draftPlace={`place/${place.id}`}
        initialValues={values}
        onSubmit={(typed, { changes, saved }) => {
          // Moving a place, or the trader on it, is no reason to ask.
          layOver(values, saved, typed);
          // Sends the changed fields instead of the full set, so the merged values from layOver
          // aren't needed here. The call above still has to come first: if it throws, nothing is
          // saved.
          return saves.savePlace(place, changes);
        }}
      >
        <TellUnsaved onUnsaved={onUnsaved} />
        <TextField name="name" label={t("fields.name")} required />
        <SelectField
          name="icon"
          label={t("fields.icon")}
          isDropdownSearchable
          options={Object.keys(siteMapIcons).map((value) => ({ value, label: t(`icons.${value}`) }))}
          formatOptionLabel={({ value, label }) => (
            <span className="tw:flex tw:items-center tw:gap-2">
              <SiteMapIconBadge icon={value} size={18} />
              {label}
            </span>
          )}
        />
        <ToggleField name="isPublic" label={t("fields.public")} />
        <DisclosurePanel title={t("panel.more")}>
          <div className="tw:flex tw:flex-col tw:gap-4">
            <NumberField name="quantity" label={t("fields.quantity")} />
            <TextField name="itemType" label={t("fields.type")} />
            <SelectField name="stageId" label={t("fields.stage")} options={linkOptions(data.links.stages)} />
            <SelectField
              name="departmentId"
              label={t("fields.department")}
              options={linkOptions(data.links.departments)}
            />
            <ColorField name="colour" label={t("fields.colour")} />
            <TextAreaField name="notes" label={t("fields.notes")} hint={t("panel.notesHint")} />
          </div>
        </DisclosurePanel>
        <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-2">
          <SubmitButton variant="tertiary">{t("actions.save")}</SubmitButton>
          <Button variant="secondary" isLoading={saves.isRemoving} onClick={() => void remove()}>
            {t("actions.remove")}
          </Button>
        </div>
      </Form>
      {dialog}
    </Card>
  );
}
