import { useRef } from "react";
import { type LoadingButtonProps, SecondaryButton } from "./buttons";

type FileButtonProps = Omit<LoadingButtonProps, "onClick"> & {
  /** The kinds of file that may be chosen. */
  accept: string;
  onChoose: (file: File) => void;
};

/** A button that asks for a file. */
export function FileButton({ accept, onChoose, ...button }: FileButtonProps) {
  const chooser = useRef<HTMLInputElement>(null);
  return (
    <>
      <SecondaryButton {...button} onClick={() => chooser.current?.click()} />
      <input
        ref={chooser}
        type="file"
        hidden
        accept={accept}
        onChange={(event) => {
          const [file] = event.target.files ?? [];
          // The same file can then be chosen again.
          event.target.value = "";
          if (file) onChoose(file);
        }}
      />
    </>
  );
}
