/** `**bold**` and `*italic*`. */
function Emphasised({ text }: { text: string }) {
  return text.split(/(\*\*[^*]+\*\*|\*[^*]+\*)/).map((piece, index) => {
    if (index % 2 === 0) return piece;
    return piece.startsWith("**") ? <b key={index} className="tw:font-semibold">{piece.slice(2, -2)}</b> : <i key={index}>{piece.slice(1, -1)}</i>;
  });
}

/** A note's paragraphs and lists. */
export function ReleaseBody({ text }: { text: string }) {
  const lines = text.split("\n").filter((line) => line.trim());
  return (
    <div className="tw:grid tw:gap-1.5 tw:text-sm tw:text-ink-soft">
      {lines.map((line, index) => (
        <p key={index} className={line.startsWith("- ") ? "tw:ml-4 tw:list-item tw:list-disc" : undefined}>
          <Emphasised text={line.replace(/^- /, "")} />
        </p>
      ))}
    </div>
  );
}
