/*
 * Shows one row per listed variant: a button in each listed size, then an icon-only, a loading and
 * a disabled one.
 */
import { Plus } from "lucide-react";
import { Button, type ButtonSize, type ButtonVariant } from "./Button";

/**
 * "outline" has no row, because `Button` draws it as "tertiary".
 */
const variants: ButtonVariant[] = ["primary", "secondary", "tertiary", "ghost", "transparent"];
/**
 * "icon" is drawn separately below, since without text it needs an `aria-label`.
 */
const sizes: ButtonSize[] = ["default", "md", "sm", "xs", "xxs", "fit", "fit-compact"];

export default function ButtonExample() {
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {variants.map((variant) => (
        <div key={variant} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          {sizes.map((size) => (
            <Button key={size} variant={variant} size={size} startIcon={<Plus size={16} />}>
              {size}
            </Button>
          ))}
          <Button variant={variant} size="icon" startIcon={<Plus size={16} />} aria-label="Add" />
          <Button variant={variant} isLoading>
            Loading
          </Button>
          <Button variant={variant} disabled>
            Disabled
          </Button>
        </div>
      ))}
    </div>
  );
}
