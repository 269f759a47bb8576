/*
 * Narrows the kit's `Button` to an icon-sized one whose content sits in the `startIcon` slot and
 * follows the state: loading comes before success, and success before `children`.
 */
import type { ReactNode } from "react";
import { Button, type ButtonProps } from "../actions/Button";
import { Icon } from "../icons/Icon";

interface IconButtonProps extends Omit<ButtonProps, "size" | "isLoading" | "startIcon" | "endIcon"> {
  size?: "small" | "medium";
  loading?: boolean;
  success?: boolean;
  /**
   * Takes the place of the button's own loading display, since `isLoading` is passed on only when
   * this is missing. The button is disabled either way.
   */
  loadingContent?: ReactNode;
  succesContent?: ReactNode;
}

/** A square button that holds one icon. */
export function IconButton({
  size = "medium",
  loading = false,
  success = false,
  loadingContent,
  succesContent = <Icon name="check" />,
  disabled = false,
  children,
  ...rest
}: IconButtonProps) {
  const atRest = success ? succesContent : children;
  return (
    <Button
      {...rest}
      size={size === "small" ? "icon-compact" : "icon"}
      disabled={disabled || loading}
      isLoading={loading && !loadingContent}
      startIcon={loading ? loadingContent : atRest}
    />
  );
}
