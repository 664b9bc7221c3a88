using Norvel.App;

namespace Norvel.Tests;

public class EventBusTests
{
    enum Menu { Opened, Closed }
    enum Field { Changed }
    enum Small : byte { One }

    [Fact]
    public void ListenersHearTheirOwnEventAsOftenAsTheyWereAdded()
    {
        using var app = new TestApp(static systems => systems.AddChild("events").Add<EventSystem>());
        var heard = new List<string>();
        void Listen(CallbackEvent inEvent) => heard.Add($"{inEvent.type.Name} {inEvent.index} {string.Join(',', inEvent.Params)}");
        EventsManager.InvokeEvent(Menu.Opened, this);
        EventsManager.AddEvent(Menu.Opened, Listen);
        EventsManager.AddEvent(Menu.Opened, Listen);
        EventsManager.AddEvent(Field.Changed, _ => heard.Add("another family"));
        EventsManager.InvokeEvent(Menu.Opened, this, 7, "b");
        Assert.Equal(["EventBusTests 0 7,b", "EventBusTests 0 7,b"], heard);
        heard.Clear();
        EventsManager.RemoveEvent(Menu.Opened, Listen);
        EventsManager.InvokeEvent(Menu.Opened, this);
        Assert.Single(heard);
        EventsManager.RemoveEvent(Menu.Opened, Listen);
        EventsManager.InvokeEvent(Menu.Opened, this);
        Assert.Single(heard);
        Assert.True(Application.EventSystem!.HasEvent<Menu>(0));
        EventsManager.RemoveEvent(Menu.Opened);
        Assert.False(Application.EventSystem!.HasEvent<Menu>(0));
        Assert.Throws<InvalidCastException>(() => EventsManager.AddEvent(Small.One, Listen));
    }
}
