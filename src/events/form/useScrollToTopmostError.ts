import type { FormikProps } from "formik";
import { findField } from "@/kit/form/first-error";
import { reveal } from "@/kit/browser/reveal";
import { useScrollToFirstError } from "@/kit/form/useScrollToFirstError";

/** After a refused submit: opens every folded card that holds an error, and goes to the one nearest the top. */
export function useScrollToTopmostError<Values>(formik: FormikProps<Values>, containerId?: string): void {
  useScrollToFirstError({
    formik,
    containerId,
    getScrollTarget(errors) {
      const shown = Object.keys(errors).flatMap((name) => {
        const field = findField(name);
        return field ? [{ name, field }] : [];
      });
      for (const { field } of shown) reveal(field);
      return shown.toSorted((one, other) =>
        one.field.compareDocumentPosition(other.field) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1,
      )[0]?.name;
    },
  });
}
