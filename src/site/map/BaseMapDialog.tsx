/*
 * Edits which street map or satellite picture lies under the site plan, and where, with a preview
 * on the plan itself. The form starts from the stored placement, or else from the venue's position
 * and the width that the plan's scale gives. `baseMapOf` turns form values into a base map both
 * for the preview and for `changeMap`, so the two follow the same rules. The position isn't typed:
 * it comes from the place search by way of `set`.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { PlaceSearch } from "@/kernel/places/PlaceSearch";
import { Field } from "@/kit/form/Field";
import { NumberField, RadioField } from "@/kit/form/fields";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { formatBaseMapRotation } from "../plan/base-map";
import { toPlanUnits } from "../map-geometry";
import { useSiteMapWrites, type BaseMap, type SiteMap, type SiteMapData } from "../site-map";
import { SitePlanCanvas } from "../SitePlanCanvas";
import { useMapCanvasLabels } from "../plan/useMapCanvasLabels";

interface BaseMapDialogProps {
  eventId: string;
  data: SiteMapData;
  onClose: () => void;
}

/** How many metres wide the plan is, by its scale. */
function widthOf({ plan, scale }: SiteMap): number | null {
  // Without a plan or a scale no width can be worked out, and the metres field starts empty.
  if (!plan || !scale) return null;
  // The scale's points are parts of the plan, so they are stretched to plan units first. Measured
  // as parts, a distance would come out wrong on any plan that isn't square.
  const [[x, y], [endX, endY]] = [toPlanUnits(scale.a, plan), toPlanUnits(scale.b, plan)];
  // On a plan 1000 wide and 500 high, points at [0.1, 0.5] and [0.3, 0.5] lie 200 units apart. If
  // that stands for 20 metres, the plan is 1000 * 20 / 200 = 100 metres wide.
  return Math.round((plan.width * scale.metres) / Math.hypot(endX - x, endY - y));
}

/** Lays the plan on a street map or satellite picture. */
export function BaseMapDialog({ eventId, data: { map, items }, onClose }: BaseMapDialogProps) {
  const { t } = useTranslation("eventSiteMap");
  const labels = useMapCanvasLabels();
  const { changeMap } = useSiteMapWrites(eventId);
  const { venue } = useOpenEvent();
  // These defaults step in for undefined alone, so a stored latitude or rotation of 0 is kept.
  // `metres` has no default here, as its fallback is worked out below.
  const { lat = venue?.latitude, lng = venue?.longitude, rotation = 0, metres } = map.baseMap?.placement ?? {};
  // `spot` is one value, null unless both coordinates are known, so that half a position can't
  // arise. The field named "spot" draws nothing and is there to make the position required.
  const initialValues = {
    kind: map.baseMap?.kind ?? "none",
    spot: lat != null && lng != null ? { lat, lng } : null,
    rotation,
    metres: metres || widthOf(map),
    opacity: map.baseMap?.opacity ?? 50,
  };

  // Null means no base map. It is the result for "none", but also while the spot or the width is
  // missing, so the preview shows the bare plan until both are there. Saving "none" thus drops the
  // stored placement too.
  function baseMapOf({ kind, spot, opacity, ...placement }: typeof initialValues): BaseMap | null {
    if (kind === "none" || !spot || !placement.metres) return null;
    return { kind, opacity, placement: { ...spot, rotation: placement.rotation, metres: placement.metres } };
  }

  return (
    <FormDialog
      size="lg"
      title={t("baseMap.title")}
      draftPlace={`base-map/${eventId}`}
      initialValues={initialValues}
      onSubmit={(values, { saved }) =>
        changeMap({ map, changes: { baseMap: baseMapOf(layOver(initialValues, saved, values)) } })
      }
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <RadioField
            name="kind"
            label={t("baseMap.kind")}
            options={["none", "road", "satellite"].map((value) => ({ value, label: t(`baseMap.kinds.${value}`) }))}
          />
          {values.kind !== "none" && (
            <>
              <PlaceSearch
                label={t("baseMap.place")}
                placeholder={t("baseMap.placePlaceholder")}
                onPick={({ geometry }) => {
                  // A result without a location leaves the earlier spot in place and answers with
                  // a text instead.
                  const found = geometry?.location;
                  if (!found) return t("baseMap.notFound");
                  // `lat` and `lng` are methods here, so they are called to keep plain numbers in
                  // the form. The new spot also changes the key of the canvas, which makes React
                  // mount it afresh at the new position.
                  set("spot", { lat: found.lat(), lng: found.lng() });
                  return undefined;
                }}
              />
              <Field<typeof values.spot> name="spot" required={t("baseMap.placeMissing")}>
                {() => null}
              </Field>
              {map.plan && (
                <SitePlanCanvas
                  key={`${values.kind} ${values.spot?.lat} ${values.spot?.lng}`}
                  {...map.plan}
                  {...labels}
                  items={items}
                  baseMap={baseMapOf(values)}
                  showLabels={false}
                  canvasHeight={260}
                />
              )}
              <NumberField name="metres" label={t("baseMap.width")} hint={t("baseMap.widthHint")} required min={1} />
              <Field<number> name="rotation" label={t("baseMap.turn")} hint={formatBaseMapRotation(t, values.rotation)}>
                {({ value, set: turn }) => (
                  <RangeSlider
                    min={-180}
                    max={180}
                    value={value}
                    onChange={turn}
                    ariaLabel={t("baseMap.turn")}
                    ariaValueText={formatBaseMapRotation(t, value)}
                    showFill={false}
                  />
                )}
              </Field>
              <Field<number> name="opacity" label={t("baseMap.opacity")}>
                {({ value, set: show }) => (
                  <RangeSlider max={100} value={value} onChange={show} ariaLabel={t("baseMap.opacity")} />
                )}
              </Field>
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
