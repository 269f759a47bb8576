/*
 * Maps an older set of props onto the kit's `Button` and picks the content for its state: loading
 * comes before success, and success before the children.
 */
import type { ElementType, ReactNode } from "react";
import { Button, type ButtonProps } from "../actions/Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

/**
 * Medium and large both come out as the default size.
 */
const sizes = { small: "sm", medium: "default", large: "default" } as const;

interface OwnProps {
  size?: keyof typeof sizes;
  loading?: boolean;
  success?: boolean;
  loadingContent?: ReactNode;
  succesContent?: ReactNode;
  isLeftCentered?: boolean;
  isCentered?: boolean;
}

/**
 * The three omitted props are declared anew or set here: `size` has other names, and `loading`
 * stands in for `isLoading`.
 */
export type Button2Props = OwnProps & Omit<ButtonProps, "as" | "size" | "isLoading"> & { as?: ElementType };

/** The older face of the kit's button, which can also show that its work succeeded. */
export function Button2({
  size = "medium",
  loading = false,
  success = false,
  loadingContent,
  succesContent = <Icon name="check" />,
  isLeftCentered,
  isCentered,
  disabled,
  className,
  children,
  ...rest
}: Button2Props) {
  const atRest = success ? succesContent : children;
  // `rest` is spread first so that it can't undo what is worked out below. The button's own
  // loading state is used only without `loadingContent`, which otherwise takes the children's
  // place.
  return (
    <Button
      {...rest}
      size={sizes[size]}
      disabled={disabled || loading}
      isLoading={loading && !loadingContent}
      className={cn(
        isLeftCentered && "tw:justify-items-start",
        isCentered && "tw:mx-auto tw:grid tw:w-fit",
        className,
        success && "tw:border-transparent tw:bg-positive tw:text-white tw:hover:bg-positive",
      )}
    >
      {loading ? (loadingContent ?? children) : atRest}
    </Button>
  );
}
