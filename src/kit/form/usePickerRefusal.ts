import { useFormikContext } from "formik";
import { useState } from "react";

/** The reason that a field's picker tells, with the key under which the picker starts anew once changes are discarded. */
export function usePickerRefusal() {
  const { values, initialValues } = useFormikContext();
  const [refusal, tell] = useState<string>();
  const [round, setRound] = useState(0);
  const [wasBesideChanges, setBesideChanges] = useState(false);
  const isBesideChanges = !!refusal && values !== initialValues;
  if (isBesideChanges !== wasBesideChanges) {
    setBesideChanges(isBesideChanges);
    if (refusal && wasBesideChanges) setRound(round + 1);
  }
  return { refusal, tell, round };
}
