import { cva } from "../cn";

/** The box that every one-line field draws around its parts. */
export const fieldFrame = cva(
  "tw:relative tw:flex tw:w-full tw:min-w-0 tw:items-center tw:gap-2 tw:border tw:text-ink tw:transition-[border-color,box-shadow] tw:duration-150 tw:forced-colors:focus-within:outline-2",
  {
    variants: {
      size: {
        default: "tw:min-h-9 tw:px-3 tw:text-base tw:pointer-coarse:min-h-11",
        sm: "tw:min-h-8 tw:px-2.5 tw:text-sm tw:pointer-coarse:min-h-11",
        xs: "tw:min-h-7 tw:px-2 tw:text-xs",
      },
      variant: {
        default: "tw:rounded-control tw:bg-surface",
        ghost: "tw:border-transparent tw:bg-transparent",
      },
      invalid: { true: "" },
      disabled: { true: "tw:cursor-not-allowed tw:text-ink-faint" },
    },
    compoundVariants: [
      {
        variant: "default",
        invalid: false,
        disabled: false,
        className: "tw:border-line-field tw:hover:not-focus-within:border-ink-soft",
      },
      {
        variant: "default",
        invalid: false,
        className: "tw:focus-within:border-accent tw:focus-within:ring-3 tw:focus-within:ring-accent/20",
      },
      {
        variant: "default",
        invalid: true,
        className: "tw:border-danger tw:focus-within:ring-3 tw:focus-within:ring-danger/20",
      },
      { variant: "default", disabled: true, className: "tw:border-line tw:bg-sunken" },
    ],
    defaultVariants: { size: "default", variant: "default", invalid: false, disabled: false },
  },
);

/** The text that a field's native element shows. Phones zoom into text smaller than 16 px. */
export const fieldText =
  "tw:min-w-0 tw:flex-1 tw:bg-transparent tw:text-inherit tw:pointer-coarse:text-lg tw:placeholder:text-ink-faint tw:disabled:cursor-not-allowed";
