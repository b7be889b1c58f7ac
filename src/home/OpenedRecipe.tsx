import type { UniversalRecipeViewProps } from "../recipes/screen/view/universalRecipeViewProps";
import { useCode } from "../shell/frame/useCode";
import { MessagePanel, SecondaryButton, ViewerDialog } from "../shell/ui";

const loadView = async () => ({
  default: (await import("../recipes/screen/view/UniversalRecipeView")).UniversalRecipeView,
});

/** The recipe in full. Most visits to Home need none of its code, so it comes with the first recipe that is opened. */
export function OpenedRecipe(props: UniversalRecipeViewProps) {
  const { code: View, failed, retry } = useCode(loadView);
  if (View) return <View {...props} />;
  if (!failed) return null;
  return (
    <ViewerDialog open title={props.recipe?.title ?? ""} onClose={props.onBack}>
      <MessagePanel
        title="The recipe could not open"
        message="This part of the app could not be loaded. Your kitchen is safe on this device."
        action={<SecondaryButton onClick={retry}>Try again</SecondaryButton>}
      />
    </ViewerDialog>
  );
}
