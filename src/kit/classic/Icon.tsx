import { Icon as KitIcon, type IconProps as KitIconProps } from "../icons/Icon";
import { iconNameOf } from "../icons/SlotIcon";

const sizes = { inherit: "1em", small: 14, medium: 18, large: 22 };

interface IconProps extends Omit<KitIconProps, "name" | "size"> {
  /** A name of the kit's set or of the older icon font. */
  type?: string;
  size?: keyof typeof sizes;
}

/** An icon sized in words, by default like the text around it. */
export function Icon({ type = "", size = "inherit", ...rest }: IconProps) {
  return <KitIcon name={iconNameOf(type) ?? "active"} width={sizes[size]} height={sizes[size]} {...rest} />;
}
