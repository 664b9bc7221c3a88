using Norvel.App;
using Norvel.Pupil;

namespace Norvel.Pet.Choice;

public static class FirstPet
{
    /// <summary>Opens the hub of a child. A child without a pet chooses one first.</summary>
    public static void Play(this PlayerModels inModels, UserModel inStudent)
    {
        if (inStudent.tumboId == 0)
        {
            Application.Need<TumboSelectorSystem>().LoadRenderer(inStudent);
            return;
        }
        inModels.Enter(inStudent);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
    }
}
