import { useId, type SVGProps } from "react";
import { cn } from "./cn";
import { lineIcons, pictures } from "./icon-drawings";

type LineIcon = keyof typeof lineIcons;
type Picture = keyof typeof pictures;

/** An icon of the set; "-active" gives the filled look of a chosen item. */
export type IconName = LineIcon | `${LineIcon}-active` | Picture;

const isLineIcon = (name: string): name is LineIcon => Object.hasOwn(lineIcons, name);
const isPicture = (name: string): name is Picture => Object.hasOwn(pictures, name);

/** Whether a text that comes from stored data names an icon of the set. */
export const isIconName = (name: string): name is IconName =>
  isPicture(name) || isLineIcon(name.replace(/-active$/, ""));

export interface IconProps extends Omit<SVGProps<SVGSVGElement>, "name"> {
  name: IconName;
  /** Width and height in pixels; without it line icons are 16 px and pictures keep their own size. */
  size?: number;
  title?: string;
  titleId?: string;
}

export function Icon({ name, size, title, titleId, ...rest }: IconProps) {
  const ownId = useId();
  const labelled = title ? (titleId ?? ownId) : undefined;
  const props = {
    ...(size !== undefined && { width: size, height: size }),
    ...(labelled ? { role: "img", "aria-labelledby": labelled } : !rest["aria-label"] && { "aria-hidden": true }),
    ...rest,
    children: labelled && <title id={labelled}>{title}</title>,
  };

  if (isPicture(name)) {
    const Picture = pictures[name];
    return <Picture {...props} />;
  }
  const plain = name.replace(/-active$/, "");
  if (!isLineIcon(plain)) return null;
  const LineIcon = lineIcons[plain];
  const chosen = plain !== name && { fill: "currentColor", fillOpacity: plain === "star" ? 1 : 0.16 };
  return <LineIcon size={16} strokeWidth={1.75} {...chosen} {...props} className={cn("tw:shrink-0", rest.className)} />;
}
