import type { PlanView } from "./base-map";
import type { BaseMap } from "../site-map";
import { stillMapOf } from "./still-map";

interface StillMapLayerProps {
  baseMap: BaseMap;
  plan: { width: number; height: number };
  /** The canvas over it, which it follows. */
  view: PlanView;
  onStatus: (status: "ready" | "failed") => void;
}

/** A picture of the ground under a plan, for pages whose address is a secret: no map service may run a script there. */
export function StillMapLayer({ baseMap, plan, view, onStatus }: StillMapLayerProps) {
  const ground = stillMapOf(baseMap, plan);
  if (!ground) return null;
  const [x, y] = view.toPlan([0, 0]);
  const pixels = (units: number) => units * view.pixelsPerUnit;
  return (
    <div aria-hidden className="tw:absolute tw:inset-0 tw:overflow-clip">
      <img
        src={ground.address}
        alt=""
        // The service may ask which site wants the picture, but not on which page.
        referrerPolicy="origin"
        className="tw:absolute tw:max-w-none"
        style={{
          left: pixels((plan.width - ground.width) / 2 - x),
          top: pixels((plan.height - ground.height) / 2 - y),
          width: pixels(ground.width),
          height: pixels(ground.height),
          // The plan stays upright, so the ground turns.
          rotate: `${-baseMap.placement.rotation}deg`,
        }}
        onLoad={() => onStatus("ready")}
        onError={() => onStatus("failed")}
      />
    </div>
  );
}
