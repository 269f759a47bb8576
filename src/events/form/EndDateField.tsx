import { chooseEndDate, type DateValues } from "./field-rules";
import { DateField } from "./fields";
import { useEventFields } from "./useEventFields";
import { useLastDate } from "./useLastDate";

interface Props {
  label: string;
  htmlFor?: string;
  placeholder?: string;
  disabled?: boolean;
  /** Takes the end with what follows it; without this, the form gets them. */
  onChange?: (dates: Partial<DateValues>) => void;
}

export function EndDateField({ onChange, ...props }: Props) {
  const { values, updateFields } = useEventFields<DateValues>();
  const endDate = useLastDate(values.endDate);
  const choose = (chosen: string) => (onChange ?? updateFields)(chooseEndDate({ ...values, endDate }, chosen));

  return <DateField {...props} name="endDate" required onChange={choose} />;
}
