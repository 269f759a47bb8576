import { chooseEndDate, type DateValues } from "./field-rules";
import { DateField } from "./fields";
import { useEventFields } from "./useEventFields";
import { useLastDate } from "./useLastDate";

interface Props {
  label: string;
  htmlFor?: string;
  placeholder?: string;
  disabled?: boolean;
}

export function EndDateField(props: Props) {
  const { values, updateFields } = useEventFields<DateValues>();
  const endDate = useLastDate(values.endDate);
  const choose = (chosen: string) => updateFields(chooseEndDate({ ...values, endDate }, chosen));

  return <DateField {...props} name="endDate" required onChange={choose} />;
}
