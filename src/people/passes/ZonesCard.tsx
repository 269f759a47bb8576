/*
 * Lists the event's zones with their colours, and holds the form that adds or edits one. The
 * `edited` state opens that form: the add button puts a bare colour there, a row or its menu a
 * whole zone. Both the form and the removal work through the same collection that fills the table.
 * Where a zone is on issued badges, the removal's question and the form's note say that these need
 * printing again.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { StatusDot } from "@/kit/badges/StatusDot";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { useRemoval } from "@/workspace/useRemoval";
import { zones, type Zone } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { ZONE_COLOURS, zoneColour } from "../zone-colours";
import { useIssuedPasses, usePassSetup } from "./pass-setup";
import { ReprintNote } from "./ReprintNote";
import { SetupCard } from "./SetupCard";

export function ZonesCard() {
  const { t } = usePassesLabels();
  const list = useCollection(zones);
  const { zonesOf } = usePassSetup();
  const issued = useIssuedPasses();
  // Goes by what each issued pass opens in the end, so a pass with zones of its own counts for
  // those and not for its type's.
  const isOnBadges = (zone: Zone) => issued.some((pass) => zonesOf(pass).some(({ id }) => id === zone.id));
  /** A new one has only its colour yet, which no other zone has, as long as there are any left. */
  const [edited, setEdited] = useState<Zone | Pick<Zone, "colour">>();
  // An `id` tells a saved zone from a new one. `formOf` below gets both: `zone` is undefined for a
  // new one, while `edited` still brings its colour.
  const zone = edited && "id" in edited ? edited : undefined;
  const colours = Object.keys(ZONE_COLOURS).map((value) => ({ value, label: t(`colours.${value}`) }));
  // With the first two colours in use, a new zone starts with the third. Once all are in use
  // `find` gives nothing, and the first colour serves again, so two zones may share one.
  const isFree = ({ value }: (typeof colours)[number]) => list.rows.every(({ colour }) => colour !== value);

  const removal = useRemoval(list, (zone: Zone) => ({
    title: t("setup.deleteTitle", zone),
    message: sentences(t("setup.deleteZoneBody"), isOnBadges(zone) && t("badges.printAgain")),
  }));

  return (
    <SetupCard
      title={t("setup.zones")}
      subtitle={t("setup.zonesHint")}
      list={list}
      none={t("setup.noZones")}
      add={t("setup.addZone")}
      onAdd={() => setEdited({ colour: (colours.find(isFree) ?? colours[0]!).value })}
      onEdit={setEdited}
      menuOf={(zone) => [
        { label: t("actions.edit"), onClick: () => setEdited(zone) },
        { label: t("actions.delete"), variant: "danger", onClick: () => removal.remove(zone) },
      ]}
      columns={[
        {
          key: "name",
          title: t("fields.name"),
          sortable: true,
          render: ({ name, colour }) => (
            <span className="tw:inline-flex tw:items-center tw:gap-2 tw:text-ink">
              <StatusDot color={zoneColour(colour)} /> {name}
            </span>
          ),
        },
      ]}
    >
      {removal.dialog}
      {edited && (
        <FormDialog
          {...list.formOf(zone, edited)}
          title={t(zone ? "setup.editZone" : "setup.addZone")}
          submitLabel={zone ? undefined : t("setup.addZone")}
          onClose={() => setEdited(undefined)}
        >
          {({ values }) => (
            <>
              <TextField name="name" label={t("fields.name")} required isFirst />
              <SelectField name="colour" label={t("setup.colour")} options={colours} required />
              {zone && isOnBadges(zone) && (
                <ReprintNote saved={[zone.name, zone.colour]} now={[values.name, values.colour]} />
              )}
            </>
          )}
        </FormDialog>
      )}
    </SetupCard>
  );
}
