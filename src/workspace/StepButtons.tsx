import { Button } from "@/kit/actions/Button";

interface StepButtonsProps {
  steps: readonly { label: string; onClick: () => void }[];
  /** The record waits for the first step, which then is in blue. */
  isWaiting: boolean;
  "data-confirms"?: boolean;
}

/** What can be done with a record, for the footer of its drawer; the first step comes last. */
export const StepButtons = ({ steps, isWaiting, ...rest }: StepButtonsProps) =>
  steps
    .map(({ label, onClick }, place) => (
      <Button key={label} variant={isWaiting && !place ? "primary" : "tertiary"} onClick={onClick} {...rest}>
        {label}
      </Button>
    ))
    .toReversed();
