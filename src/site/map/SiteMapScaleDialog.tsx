/*
 * Asks for the distance in metres between two points and stores both points and distance as the
 * map's scale through changeMap. If the map already has a scale, a second button stores null in
 * its place and closes the dialog on success; on failure the dialog stays open.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { NumberField } from "@/kit/form/fields";
import type { MapPoint } from "../map-geometry";
import { useSiteMapWrites, type SiteMap } from "../site-map";

interface SiteMapScaleDialogProps {
  eventId: string;
  map: SiteMap;
  /** Of the plan, apart from each other. */
  points: [MapPoint, MapPoint];
  onClose: () => void;
}

/**
 * Shared by the field and isValid, so that both stop at the same distance.
 */
const MOST_METRES = 100_000;

/** Asks how far apart two points are, by which everything on the map is measured. */
export function SiteMapScaleDialog({ eventId, map, points: [a, b], onClose }: SiteMapScaleDialogProps) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "scale" });
  const { changeMap } = useSiteMapWrites(eventId);
  // Null and 0 fail the first test; 0.01 and 100,000 pass, 100,001 doesn't. Submitting relies on
  // this check when it takes metres as not null.
  const isValid = (metres: number | null) => !!metres && metres > 0 && metres <= MOST_METRES;
  return (
    <FormDialog
      size="sm"
      draftName={false}
      title={t("title")}
      submitLabel={t("save")}
      initialValues={{ metres: null as number | null }}
      isSubmitDisabled={({ metres }) => !isValid(metres)}
      onSubmit={({ metres }) => changeMap({ map, changes: { scale: { a, b, metres: metres! } } })}
      onClose={onClose}
      actions={
        map.scale && (
          <Button
            variant="secondary"
            data-confirms
            isLoading={changeMap.isPending}
            onClick={() => void changeMap({ map, changes: { scale: null } }).then(onClose, () => {})}
          >
            {t("remove")}
          </Button>
        )
      }
    >
      <NumberField
        isFirst
        id="site-map-scale-metres"
        name="metres"
        label={t("distance")}
        hint={t("hint")}
        decimals={2}
        max={MOST_METRES}
      />
    </FormDialog>
  );
}
