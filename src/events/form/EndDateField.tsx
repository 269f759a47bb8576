import { useState } from "react";
import { chooseEndDate, type DateValues } from "./field-rules";
import { DateField } from "./fields";
import { useEventFields } from "./useEventFields";

interface Props {
  label: string;
  htmlFor?: string;
  placeholder?: string;
  disabled?: boolean;
}

export function EndDateField(props: Props) {
  const { values, updateFields } = useEventFields<DateValues>();
  /** The end that the user has cleared to type another. */
  const [cleared, setCleared] = useState("");

  function choose(chosen: string): void {
    const endDate = values.endDate || cleared;
    if (!chosen) setCleared(endDate);
    updateFields(chooseEndDate({ ...values, endDate }, chosen));
  }

  return <DateField {...props} name="endDate" required onChange={choose} />;
}
