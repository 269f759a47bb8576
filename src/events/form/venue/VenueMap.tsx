import { useTranslation } from "react-i18next";
import { areMapsAvailable } from "@/kernel/places/maps-loader";
import { Icon } from "@/kit/icons/Icon";
import { VenueMapPreview } from "./VenueMapPreview";

/** Where the venue was found: on a map where maps can be had, else in words. */
export function VenueMap({ lat, lng }: { lat: number | null; lng: number | null }) {
  const { t } = useTranslation("events");
  return (
    <>
      {areMapsAvailable() && <VenueMapPreview latitude={lat} longitude={lng} />}
      {lat != null && lng != null && (
        <p className="tw:flex tw:items-center tw:gap-1.5 tw:text-sm tw:text-ink-soft">
          <Icon name="location-pin" size={16} className="tw:text-positive" />
          {t("venue.located")}
        </p>
      )}
    </>
  );
}
