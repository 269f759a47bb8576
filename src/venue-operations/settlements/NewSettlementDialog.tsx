interface NewSettlementDialogProps {
  /** The event that is to be settled, where the user comes from one. */
  eventId?: string;
  onClose: () => void;
}

export function NewSettlementDialog(_: NewSettlementDialogProps) {
  return null;
}
