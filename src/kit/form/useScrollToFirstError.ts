import type { FormikErrors } from "formik";
import { scrollToField } from "./scroll-to-field";
import { useFailedSubmit, type SubmitState } from "./useFailedSubmit";

interface ScrollToFirstErrorOptions<Values> {
  formik: SubmitState & { errors: FormikErrors<Values>; values: Values };
  /** Id of the scrolling element, such as a modal's body. */
  containerId?: string;
  /** Names the element to go to, by its `data-field-name`, name or id; by default the first field with an error. */
  getScrollTarget?: (errors: FormikErrors<Values>, values: Values) => string | null | undefined;
  /** The place to open a closed section. */
  beforeScroll?: (target: string, errors: FormikErrors<Values>, values: Values) => void;
  scrollDelayMs?: number;
}

export function useScrollToFirstError<Values>({
  formik,
  containerId,
  getScrollTarget,
  beforeScroll,
  scrollDelayMs = 0,
}: ScrollToFirstErrorOptions<Values>): void {
  useFailedSubmit(formik, (firstError) => {
    const target = getScrollTarget ? getScrollTarget(formik.errors, formik.values) : firstError;
    if (!target) return;
    beforeScroll?.(target, formik.errors, formik.values);
    const scroll = () => scrollToField(target, containerId);
    requestAnimationFrame(() => (scrollDelayMs > 0 ? setTimeout(scroll, scrollDelayMs) : scroll()));
  });
}
