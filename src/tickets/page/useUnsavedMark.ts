import { useEffect } from "react";
import { form_helper_get, form_helper_set } from "@/kit/form/edited-fields";

/** Lets the page's leave guard know that this part of it holds unsaved changes. */
export function useUnsavedMark(name: string, isUnsaved: boolean): void {
  // After every drawing, because another form's save empties the whole registry.
  useEffect(() => {
    if (!isUnsaved) return undefined;
    form_helper_set({ ...form_helper_get(), [name]: name });
    return () => {
      const { [name]: _, ...others } = form_helper_get();
      form_helper_set(others);
    };
  });
}
