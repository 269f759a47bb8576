/*
 * Draws a small button with an icon and an optional tooltip, passing the click handler, variant
 * and disabled state through to the shared button.
 */
import { Button, type ButtonVariant } from "@/kit/actions/Button";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";

interface EventActionButtonProps {
  title: string;
  iconName: IconName;
  onClick: () => void;
  variant?: ButtonVariant;
  disabled?: boolean;
  loading?: boolean;
  tooltipText?: string;
}

/** One button of the event's header. */
export function EventActionButton({ title, iconName, loading, tooltipText, ...rest }: EventActionButtonProps) {
  // Without a text the tooltip is hidden. It hangs on the span around the button, not on the
  // button itself.
  return (
    <OverlayTrigger id="squareButtonTooltip" placement="bottom" tooltip={tooltipText} hideTooltip={!tooltipText}>
      <span className="tw:inline-flex">
        <Button size="sm" isLoading={loading} startIcon={<Icon name={iconName} size={16} />} {...rest}>
          {title}
        </Button>
      </span>
    </OverlayTrigger>
  );
}
