namespace Kelvarin.Rules;

sealed class PhoneChecks : ITableCheck
{
    /// <summary>The quiz has three buttons.</summary>
    const int Choices = 3;

    public void Check(ITables tables, TableProblems faults)
    {
        var quiz = tables.Get<QAndACfgs>();
        float wanted = Choices * tables.Get<PhoneCfg>().LightningRoundTimes;
        faults.Require(quiz.Length >= wanted, quiz, $"a quiz offers {wanted} questions: add more, or they repeat");
        foreach (var question in quiz.Table)
            faults.Require(question.Answers.Length == Choices, question, $"question {question.Id} needs {Choices} answers");
    }
}
