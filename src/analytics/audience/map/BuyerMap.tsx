import { Suspense, useEffect, useRef } from "react";
import { canDrawMaps } from "@/kernel/places/maps-loader";
import { lazyPart } from "@/kit/lazy-part";
import { BuyerCountLegend } from "./BuyerCountLegend";
import type { ClusteredMapProps } from "./ClusteredMap";
import { MapNarrator } from "./MapNarrator";

const ClusteredMap = lazyPart(async () => (await import("./ClusteredMap")).ClusteredMap);

interface BuyerMapProps extends ClusteredMapProps {
  /** The name of the place that `moveMapTo` shows. */
  narrator?: string;
  /** What is counted, where it isn't buyers. */
  legendLabel?: string;
}

/** People on a map, in clusters; nothing where no map can be drawn. Its texts are in the `events` catalogue. */
export function BuyerMap({ narrator = "", legendLabel, ...map }: BuyerMapProps) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (map.moveMapTo?.length) box.current?.scrollIntoView({ behavior: "smooth", block: "center" });
  }, [map.moveMapTo]);

  if (!canDrawMaps()) return null;
  return (
    <div ref={box} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:relative tw:grid tw:h-80 tw:items-center tw:overflow-hidden tw:rounded-control tw:border tw:border-line tw:bg-sunken tw:md:h-110">
        <Suspense>
          <ClusteredMap {...map} />
        </Suspense>
        <MapNarrator text={narrator} />
      </div>
      <BuyerCountLegend label={legendLabel} />
    </div>
  );
}
