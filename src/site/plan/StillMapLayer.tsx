import type { BaseMap } from "../site-map";
import { stillMapOf } from "./still-map";

interface StillMapLayerProps {
  baseMap: BaseMap;
  plan: { width: number; height: number };
  onStatus: (status: "ready" | "failed") => void;
}

/**
 * A picture of the ground under a plan, in its drawing, for pages whose address is a secret: no map service may run a
 * script there.
 */
export function StillMapLayer({ baseMap, plan, onStatus }: StillMapLayerProps) {
  const ground = stillMapOf(baseMap, plan);
  if (!ground) return null;
  const { address, width, height } = ground;
  const [x, y] = [plan.width / 2, plan.height / 2];
  return (
    <foreignObject
      {...{ width, height }}
      x={x - width / 2}
      y={y - height / 2}
      // The plan stays upright, so the ground turns.
      transform={`rotate(${-baseMap.placement.rotation} ${x} ${y})`}
      className="tw:pointer-events-none"
    >
      <img
        src={address}
        alt=""
        // The service may ask which site wants the picture, but not on which page.
        referrerPolicy="origin"
        className="tw:size-full tw:max-w-none"
        onLoad={() => onStatus("ready")}
        onError={() => onStatus("failed")}
      />
    </foreignObject>
  );
}
