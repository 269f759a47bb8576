import { FormikProvider } from "formik";
import { createContext, use, useContext, useEffect, useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { reveal } from "@/kit/browser/reveal";
import { cn } from "@/kit/cn";
import { FormExtrasContext, useForm, type FormHandle } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { LoadedContext } from "@/kit/status/loaded";
import { useKeptDraft } from "../session/useKeptDraft";
import { ConflictChoice, type ConflictTexts } from "./ConflictChoice";
import { draftNameOf } from "./form-values";
import { dropSecondClick, useFormState, type FormOptions, type FormState } from "./useFormState";
import { useIsBehind } from "./useIsBehind";

export interface FormProps<Values> extends FormOptions<Values> {
  /** Input also waits for a user who looks elsewhere and comes back, as an answer in a conversation does. */
  draftStays?: boolean;
  /** In place of the usual words, where the screen knows who saved first. */
  conflictTexts?: ConflictTexts;
  id?: string;
  className?: string;
  "aria-label"?: string;
  children: ReactNode | ((form: FormHandle<Values>) => ReactNode);
}

/** A form on a page. It ends in a `SaveBar` where it edits something, else in a `SubmitButton`. */
export function Form<Values extends object>(props: FormProps<Values>) {
  const state = useFormState(props);
  const isBehind = useIsBehind(props);
  const loaded = use(LoadedContext);
  return (
    <FormBody {...props} state={state}>
      {isBehind && loaded ? loaded.loading : props.children}
    </FormBody>
  );
}

type Outcome = Pick<FormState<object>, "failure" | "conflict"> & Pick<FormProps<object>, "conflictTexts">;
const OutcomeContext = createContext<Outcome & { setIsPlaced?: (isPlaced: boolean) => void }>({
  failure: undefined,
  conflict: undefined,
});

export function FormBody<Values extends object>(props: FormProps<Values> & { state: FormState<Values> }) {
  const { state, draftName = "", draftPlace, draftStays, conflictTexts, id, className, children } = props;
  const { element, formik, extras, handle, failure, conflict } = state;
  const [isPlaced, setIsPlaced] = useState(false);
  return (
    <FormikProvider value={formik}>
      <FormExtrasContext value={extras}>
        <OutcomeContext value={{ failure, conflict, conflictTexts, setIsPlaced }}>
          <form
            ref={element}
            id={id}
            aria-label={props["aria-label"]}
            // Should the script fail, a form that posts keeps a password out of the address.
            method="post"
            noValidate
            className={cn("tw:flex tw:flex-col tw:gap-4", className)}
            onSubmit={(event) => {
              event.preventDefault();
              event.stopPropagation();
              extras.submit();
            }}
          >
            {typeof children === "function" ? children(handle) : children}
            {!isPlaced && failure && <FailureNotice failure={failure} conflict={conflict} />}
          </form>
          {draftName !== false && (
            <KeptDraft name={draftName} place={draftPlace} stays={draftStays} undivided={props.undivided} {...state} />
          )}
        </OutcomeContext>
      </FormExtrasContext>
    </FormikProvider>
  );
}

interface KeptDraftProps<Values extends object>
  extends Pick<FormState<Values>, "formik" | "entry" | "restore" | "onLeft">, Pick<FormOptions<Values>, "undivided"> {
  name: string;
  place?: string | null;
  stays?: boolean;
}

function KeptDraft<Values extends object>(props: KeptDraftProps<Values>) {
  const { name, place, stays, undivided, formik, entry, restore, onLeft } = props;
  const [page] = useState(location.pathname);
  const draft = place ? `${place}:${name}` : draftNameOf(`${page}:${name}`, formik.initialValues);
  useKeptDraft(draft, formik, { staysBehind: stays, entry, undivided, restore, onLeft });
  return null;
}

function FailureNotice({ failure, conflict }: Outcome) {
  const { conflictTexts } = useContext(OutcomeContext);
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!box.current) return;
    reveal(box.current);
    box.current.scrollIntoView({ block: "nearest" });
  }, []);
  return (
    <div ref={box} className="tw:scroll-my-4">
      {conflict ? (
        <ConflictChoice conflict={conflict} texts={conflictTexts} />
      ) : (
        <Callout role="alert" iconName="error-circle">
          <p>{failure}</p>
        </Callout>
      )}
    </div>
  );
}

/** Where the form says why a submit failed; without one, it says so at its end. With `isSaid`, the screen itself does. */
export function FormFailure({ isSaid }: { isSaid?: boolean }) {
  const { failure, conflict, setIsPlaced } = useContext(OutcomeContext);
  useLayoutEffect(() => {
    setIsPlaced?.(true);
    return () => setIsPlaced?.(false);
  }, [setIsPlaced]);
  return failure && !isSaid ? <FailureNotice failure={failure} conflict={conflict} /> : null;
}

/** The button of a form that sends or adds something. */
export function SubmitButton({ isLoading, ...rest }: ButtonProps) {
  const isBusy = useForm().isSubmitting || isLoading;
  return <Button type="submit" fitContent onClick={dropSecondClick} {...rest} isLoading={isBusy} />;
}
