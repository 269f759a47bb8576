import { Button, type ButtonProps } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";

/** Adds to a card's list. The page's one primary button is the one that saves. */
export const AddButton = (props: ButtonProps) => (
  <Button variant="tertiary" size="sm" fitContent startIcon={<Icon name="plus" />} {...props} />
);
