import { useFormikContext } from "formik";
import { findField } from "./first-error";
import { useFailedSubmit } from "./useFailedSubmit";

/** Inside a form: brings the first failing field into view after a failed submit. */
export function ScrollToFirstError() {
  useFailedSubmit(useFormikContext(), (name) =>
    findField(name)?.scrollIntoView({ behavior: "smooth", block: "center" }),
  );
  return null;
}
