import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { areMapsAvailable, loadGoogleMaps } from "@/kernel/places/maps-loader";
import { Icon } from "@/kit/Icon";

/** Where the venue was found: on a map where maps can be had, else in words. */
export function VenueMap({ lat, lng }: { lat: number; lng: number }) {
  const { t } = useTranslation("events");
  const box = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const element = box.current;
    if (!element) return;
    const draw = () => {
      const map = new google.maps.Map(element, { center: { lat, lng }, zoom: 15, disableDefaultUI: true });
      return new google.maps.Marker({ map, position: { lat, lng } });
    };
    loadGoogleMaps()
      .then(draw)
      .catch(() => (element.hidden = true));
  }, [lat, lng]);

  return (
    <>
      {areMapsAvailable() && <div ref={box} className="tw:h-52 tw:overflow-hidden tw:rounded-control tw:bg-sunken" />}
      <p className="tw:flex tw:items-center tw:gap-1.5 tw:text-sm tw:text-ink-soft">
        <Icon name="location-pin" size={16} className="tw:text-positive" />
        {t("venue.located")}
      </p>
    </>
  );
}
