/**
 * Lays out steps as an ordered list, each with a drawn number taken from its place in the array,
 * so that reordering the array renumbers them.
 */
interface NumberedStep {
  /**
   * Also the React key of the step, so no two steps in one list may share a title.
   */
  title: string;
  body: string;
}

/** What to do, one thing after the other. */
export const NumberedSteps = ({ steps }: { steps: NumberedStep[] }) => (
  <ol className="tw:flex tw:flex-col tw:gap-4">
    {steps.map(({ title, body }, index) => (
      <li key={title} className="tw:flex tw:gap-3">
        <span
          aria-hidden
          className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-accent-soft tw:text-sm tw:font-semibold tw:text-accent"
        >
          {index + 1}
        </span>
        <div>
          <p className="tw:font-medium">{title}</p>
          <p className="tw:text-ink-soft">{body}</p>
        </div>
      </li>
    ))}
  </ol>
);
